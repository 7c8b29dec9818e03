/*
 * Reads the waves, draws one to suit a level and decides when it can be fought and when the day's
 * chest can be taken. The two checks complement each other: repelling needs waves left today, the
 * chest needs none left.
 */
#include "rules/modes/Invasion.h"

#include <algorithm>
#include <vector>

#include "rules/Random.h"
#include "rules/garage/Embattle.h"

template struct SectionOf<Invasion>;

InvasionWave InvasionWave::read(const Record& r) {
  return {.id = r.id(),
          .name = r.text("checkpoint_name"),
          .level = r.integer("checkpoint_level"),
          .lowest = r.integer("level_min"),
          .highest = r.integer("level_max"),
          .force = r.integer("event_id"),
          .weight = r.integer("weight"),
          .background = r.integer("bgimg_id"),
          .silver = r.integer<int64_t>("silver"),
          .diamonds = r.integer<int64_t>("diamond"),
          .enemies = readEnemySlots(r)};
}

// Levels above every band are treated as the highest one covered: if the bands end at 80, level 95
// draws as 80. The table must not be empty, and each level up to there needs a band, or there is
// nothing to pick from.
int drawWave(const Tables& tables, int level, Random& random) {
  const auto& waves = tables.of<InvasionWave>().rows();
  const auto last = std::max_element(waves.begin(), waves.end(),
                                     [](auto& a, auto& b) { return a.highest < b.highest; });
  level = std::min(level, last->highest);
  std::vector<const InvasionWave*> band;
  for (const InvasionWave& wave : waves) {
    if (wave.lowest <= level && level <= wave.highest) band.push_back(&wave);
  }
  return random.pick(band, [](const InvasionWave* wave) { return wave->weight; })->id;
}

std::optional<Refusal> whyNotRepel(const Player& player, Time now) {
  const auto& invasion = player.get<Invasion>();
  if (invasion.wave == 0 || now < invasion.landing || wavesLeft(player, now) < 1) return noWave;
  return whyNotEmbattle(player, player.get<Garage>().formation);
}

// Taken is checked first, since no waves are left then either.
std::optional<Refusal> whyNotTakeExtra(const Player& player, Time now) {
  if (player.get<Invasion>().chests.today(now) > 0) return extraTaken;
  if (wavesLeft(player, now) > 0) return wavesRemain;
  return std::nullopt;
}
