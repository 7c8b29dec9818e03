/*
 * Finds what stops a player from taking the next chance in this run.
 */
#include "rules/event/LuckyCat.h"

#include "rules/Commander.h"

const TimedEvent luckyCat{"lucky_cat"};

std::optional<Refusal> whyNotTakeChance(const Tables& tables, const Player& player, Time now) {
  const auto run = luckyCat.run(tables, player, now);
  if (!run) return eventOver;
  const auto& chances = tables.of<LuckyChance>().rows();
  // The number taken is also the next index: after two chances, chances[2] is the third.
  const auto next = static_cast<size_t>(stateOf<LuckyCat>(player, *run).taken);
  if (next >= chances.size()) return attemptsUsedUp;
  if (!chances[next].isOpenAt(player.get<Commander>().vip)) return moreForVips;
  return std::nullopt;
}
