/*
 * Tells when the world boss wakes and sleeps, builds it for a level and a day, and decides whether
 * a player may fight it or buy a boost. The clock drives most of this: the hours choose between
 * waiting and fighting, and the day chooses the tank. Boosts are kept as a daily count and become
 * a percentage only when asked for.
 */
#include "rules/modes/WorldBoss.h"

#include "rules/Commander.h"
#include "rules/TextValues.h"
#include "rules/Unlocks.h"
#include "rules/battle/Monster.h"

template struct SectionOf<WorldBoss>;

namespace {

constexpr int64_t endlessHp = 1'000'000'000'000;
constexpr size_t bossSlot = 1;  // in the middle of the front line
constexpr TankId bossTanks[] = {TankId{55}, TankId{132}, TankId{50}, TankId{130},
                                TankId{85}, TankId{131}, TankId{46}};

const TextValue bossTexts[] = {{"boss_wakes", bossWakes}, {"boss_sleeps", bossSleeps}};

}  // namespace

Time bossWait(Time now) {
  const int hour = isBossAwake(now) ? bossSleeps : bossWakes;
  // The day is counted from the hour waited for, so the next one starts at that hour. At 15:00
  // this gives 22:00 today, 7 hours; at 23:00 it gives noon tomorrow, 13 hours.
  return startOfDay(dayOf(now, hour) + 1, hour) - now;
}

TankId bossTank(Time now) {
  // The day turns at 22:00 here, so the tank changes as the boss falls asleep and not at midnight.
  return bossTanks[static_cast<size_t>(dayOf(now, bossSleeps)) % std::size(bossTanks)];
}

Formation bossFormation(const Tables& tables, int level, Time now) {
  const auto& units = tables.of<Monster>("boss_monster").rows();
  const Monster* unit = &units.front();
  for (const Monster& next : units) {
    // The last row whose id is within the level wins, so the rows must ascend; below all of them
    // the first one serves.
    if (static_cast<int>(next.id) <= level) unit = &next;
  }
  Formation formation;
  Fighter& boss = formation[bossSlot].emplace(unit->fighter);
  boss.tank = bossTank(now);
  boss.attributes[AttributeType::Hp] = endlessHp;
  return formation;
}

int bossBoost(const Player& player, Time now) {
  return bossBoostStep * player.get<WorldBoss>().boosts.today(now);
}

void boost(Formation& formation, int percent) {
  for (auto& fighter : formation) {
    if (!fighter) continue;
    auto& attack = fighter->attributes[AttributeType::Attack];
    // Repeated calls compound: 100 becomes 110 and then 121 at 10 per cent. Pass the day's whole
    // percentage once.
    attack += attack * percent / 100;
  }
}

std::optional<Refusal> whyNotMeetBoss(const Tables& tables, const Player& player, Time now) {
  if (const auto no = whyClosed(tables, "boss", player)) return no;
  return isBossAwake(now) ? std::nullopt : std::optional(bossSleepsNow);
}

std::optional<Refusal> whyNotFightBoss(const Tables& tables, const Player& player, Time now) {
  return whyNotUseAttempt(tables, player, player.get<WorldBoss>().attempts, bossTerms, now);
}

std::optional<Refusal> whyNotBoostAtBoss(const Tables& tables, const Player& player, Time now) {
  if (const auto no = whyNotMeetBoss(tables, player, now)) return no;
  if (bossBoost(player, now) >= mostBossBoosts * bossBoostStep) return bossBoostsComplete;
  const Attempts& attempts = player.get<WorldBoss>().attempts;
  if (const auto no = whyNoFightAhead(tables, player, attempts, bossTerms, now)) return no;
  return whyNotPay(player, AwardType::Diamond, bossBoostPrice, now);
}
