/*
 * Picks the prizes on the range by commander level and decides whether a player may fire and at
 * what price. The day's count in GunnerShots sets both the price and the limit.
 */
#include "rules/event/GunnerTraining.h"

#include <algorithm>

#include "rules/Commander.h"
#include "rules/Unlocks.h"
#include "rules/data/Tables.h"

const TimedEvent gunnerTraining{"gunner_train"};

GunnerPrize GunnerPrize::read(const Record& r) {
  return {.id = r.id(),
          .lowest = r.integer("level_min"),
          .highest = r.integer("level_max"),
          .location = r.integer("location"),
          .award = r.awards("award")};
}

std::vector<const GunnerPrize*> gunnerPrizes(const Tables& tables, int level) {
  const auto& prizes = tables.of<GunnerPrize>();
  int last = 0;
  for (const GunnerPrize& prize : prizes) last = std::max(last, prize.highest);
  // Levels beyond the last band are lowered to its end: with bands 1 to 30 and 31 to 60, level 75
  // gets the prizes of level 60.
  level = std::min(level, last);
  std::vector<const GunnerPrize*> own;
  for (const GunnerPrize& prize : prizes) {
    if (level >= prize.lowest && level <= prize.highest) own.push_back(&prize);
  }
  return own;
}

int64_t priceOfShot(const GunnerShots& shots, Time now) {
  // A count of 0 makes the shot free; from 1 to 19 it costs 25 diamonds, and at 20 whyNotFire
  // refuses.
  return shots.fired.today(now) < freeShots ? 0 : shotPrice;
}

std::optional<Refusal> whyNotFire(const Tables& tables, const Player& player, Time now) {
  if (!isOpen(tables, "gunner_train", player.get<Commander>().level)) return tooYoungForTheRange;
  const auto run = gunnerTraining.run(tables, player, now);
  if (!run) return eventOver;
  const auto& shots = stateOf<GunnerShots>(player, *run);
  if (shots.fired.today(now) >= mostShots) return noShotsLeft;
  return whyNotPay(player, AwardType::Diamond, priceOfShot(shots, now), now);
}
