/*
 * Energy is stored as an amount and the time when it was right, and what has recovered since is
 * worked out on each question. Changes go through changeEnergy, which settles both fields
 * together. The payment checks read energy the same way and other resources from the map, and
 * return a refusal or nothing.
 */
#include "rules/Commander.h"

#include <algorithm>

#include "rules/TextValues.h"
#include "rules/data/Record.h"

template struct SectionOf<Commander>;

namespace {

constexpr int energyPurchasesPerDay = 10;
// By purchases already made today: the first costs 20, the tenth 200.
constexpr int64_t energyPrices[] = {20, 20, 50, 50, 100, 100, 150, 150, 200, 200};
static_assert(std::size(energyPrices) == energyPurchasesPerDay);

const TextValue recoveryText{"energy_minutes", energyRecovery / minutes(1)};

}  // namespace

LevelRow LevelRow::read(const Record& record) {
  return {
      .id = record.id(), .exp = record.integer<int64_t>("exp"), .award = record.awards("award")};
}

int64_t energyOf(const Commander& commander, Time now) {
  const int64_t cap = energyCap(commander.level);
  // Energy above the cap is kept, but doesn't grow.
  if (commander.energy >= cap) return commander.energy;
  // Whole points only: 9 minutes bring 2. A clock behind energyTime brings none.
  const Time recovered = std::max<Time>(0, now - commander.energyTime) / energyRecovery;
  return std::min<int64_t>(cap, commander.energy + recovered);
}

std::optional<Time> nextEnergy(const Commander& commander, Time now) {
  if (energyOf(commander, now) >= energyCap(commander.level)) return std::nullopt;
  const Time since = std::max<Time>(0, now - commander.energyTime);
  // After 9 minutes, 1 minute of the third point has passed, so it comes in 3.
  return now + energyRecovery - since % energyRecovery;
}

void changeEnergy(Commander& commander, int64_t change, Time now) {
  // Both are read before the fields change, as they depend on the old ones. In the example above,
  // the next point is due in 3 minutes, so energyTime becomes a minute ago.
  const int64_t energy = energyOf(commander, now);
  const auto next = nextEnergy(commander, now);
  commander.energy = energy + change;
  // What has recovered of the next one isn't lost.
  commander.energyTime = next ? *next - energyRecovery : now;
}

int64_t amountOf(const Player& player, AwardType resource, Time now) {
  const auto& commander = player.get<Commander>();
  if (resource == AwardType::Energy) return energyOf(commander, now);
  const auto held = commander.resources.find(resource);
  return held == commander.resources.end() ? 0 : held->second;
}

std::optional<Refusal> whyNotPay(const Player& player, AwardType resource, int64_t amount,
                                 Time now) {
  if (amountOf(player, resource, now) < amount) return shortOf(resource);
  return std::nullopt;
}

int64_t energyPrice(const Commander& commander, Time now) {
  const int bought = commander.energyBought.today(now);
  // Once all are bought, the last price stands, as the index must stay within the list.
  return energyPrices[std::min(bought, energyPurchasesPerDay - 1)];
}

std::optional<Refusal> whyNotBuyEnergy(const Player& player, Time now) {
  const auto& commander = player.get<Commander>();
  if (commander.energyBought.today(now) >= energyPurchasesPerDay) return energySoldOut;
  return whyNotPay(player, AwardType::Diamond, energyPrice(commander, now), now);
}
