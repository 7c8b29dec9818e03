/*
 * Counts what a player holds, values it in diamonds, and books how each change moved it. amountsOf
 * and worthOf take snapshots; whoever applies a change takes them before and after and hands both
 * counts and the difference in worth to book, which files them by level band, currency and source.
 * Purses that features register join both snapshots under their own names. Apart from that, reach
 * measures the time from one stage to the next.
 */
#include "tools/balance/Ledger.h"

#include <algorithm>
#include <cmath>

#include "rules/Commander.h"
#include "rules/EquipKind.h"
#include "rules/Holdings.h"
#include "rules/garage/Decomposition.h"
#include "rules/garage/SoulKind.h"

namespace {

struct Currency {
  std::string name;
  double worth;  // of one, in diamonds; of silver at level 1
};

const std::map<AwardType, Currency>& currencies() {
  using enum AwardType;
  static const std::map<AwardType, Currency> all = {
      {Diamond, {"diamonds", 1}},
      {Energy, {"energy", 0}},
      {Silver, {"silver", 1 / 300.}},
      {TankExpCard, {"experience cards", 1}},
      {TechBook, {"technology books", 1}},
      {BlueIron, {"blue iron", 1 / 2.5}},
      {PurpleIron, {"purple iron", 4}},
      {OrangeIron, {"orange iron", 10}},
      {ExpeditionCoin, {"expedition coins", 1 / 17.}},
      {Whisky, {"whisky", 1 / 50.}},
      {EquipFragment, {"equipment fragments", 0}},
      {Item, {"of an item", 0}},
      {AttackAlloy, {"alloys", 0}},
      {AdvanceMaterial, {"advance material", 1 / 5.}},
      {Prestige, {"prestige", 1 / 10.}},
      {WarSoul, {"war souls", 0}},
      {SoulFragment, {"soul fragments", 1 / 10.}},
      {Crew, {"crew", 0}},
      {SupplyPoint, {"supply points", 0}},
      {Reputation, {"reputation", 1 / 10.}},
      {Contribution, {"legion contribution", 1 / 10.}},
  };
  return all;
}

auto& purses() {
  // Created on first use, since purses are declared as global objects in other files and may
  // register before this one has started. The map also keeps them in order of name; a second purse
  // of the same name replaces the first.
  static std::map<std::string, std::pair<double, Purse::Amount>> all;
  return all;
}

}  // namespace

Purse::Purse(const char* name, double worth, Amount amount) {
  purses()[name] = {worth, amount};
}

const char* nameOf(AwardType currency) {
  const auto known = currencies().find(currency);
  // Whatever the table doesn't list is counted as "others", while worthOf leaves it out
  // altogether.
  return known == currencies().end() ? "others" : known->second.name.c_str();
}

Amounts amountsOf(const Player& player) {
  Amounts amounts;
  for (const auto& [type, amount] : player.get<Commander>().resources) {
    amounts[nameOf(type)] = amount;
  }
  // Adds up, because many kinds share one name here.
  const auto sum = [&](AwardType type, const auto& held) {
    for (const auto& [kind, count] : held) amounts[nameOf(type)] += count;
  };
  const Armoury& armoury = player.get<Armoury>();
  sum(AwardType::EquipFragment, armoury.fragments);
  sum(AwardType::WarSoul, player.get<WarSouls>().souls);
  for (const auto& [kind, levels] : armoury.alloys) {
    for (const auto& [level, count] : levels) {
      // The shift comes last: two alloys of level 3 give 2 << 4 = 32 of level 1.
      amounts[nameOf(AwardType::AttackAlloy)] += count << 2 * (level - 1);  // four make one
    }
  }
  amounts[nameOf(AwardType::Crew)] = std::ssize(player.get<Barracks>().crew);
  amounts["equipment"] = std::ssize(armoury.pieces);
  int64_t& tanks = amounts["tanks"];
  for (const auto& [id, tank] : player.get<Garage>().tanks) tanks += 1 + tank.spare;
  for (const auto& [name, purse] : purses()) amounts[name] = purse.second(player);
  return amounts;
}

double worthOf(const Tables& tables, const Player& player, int level) {
  double worth = 0;
  for (const auto& [type, amount] : player.get<Commander>().resources) {
    const auto known = currencies().find(type);
    if (known == currencies().end()) continue;
    // Silver loses worth as the level rises: 9000 of it are 9000 / 300 / 30 = 1 diamond at level
    // 30, but 30 diamonds at level 1. Two worths can only be compared if both were taken with the
    // same level.
    worth += double(amount) * known->second.worth / (type == AwardType::Silver ? level : 1);
  }
  const Armoury& armoury = player.get<Armoury>();
  for (const auto& [kind, count] : armoury.fragments) {
    static constexpr double of[] = {0, 0, 2, 10, 30, 150, 150};  // by quality
    worth += double(count) * of[static_cast<size_t>(tables.of<EquipKind>().at(kind).quality)];
  }
  for (const auto& [kind, levels] : armoury.alloys) {
    // Three diamonds for each alloy of level 1, so one of level 2 is worth 12.
    for (const auto& [level, count] : levels) worth += 3. * double(count << 2 * (level - 1));
  }
  for (const auto& [kind, count] : player.get<WarSouls>().souls) {
    // The fragments that raise the least soul to this quality.
    static constexpr double of[] = {0, 20, 110, 330, 660, 1100, 1100};
    worth += double(count) * of[static_cast<size_t>(tables.of<SoulKind>().at(kind).quality)];
  }
  // Only spare tanks are valued, by the iron that yieldOf names for them. The first of each kind
  // adds nothing, though amountsOf counts it.
  Scrap spares;
  for (const auto& [id, tank] : player.get<Garage>().tanks) {
    if (tank.spare > 0) spares.spares[id] = tank.spare;
  }
  for (const AwardEntry& iron : yieldOf(tables, player, spares)) {
    worth += double(iron.num) * currencies().at(iron.type).worth;
  }
  for (const auto& [name, purse] : purses()) {
    worth += purse.first * double(purse.second(player));
  }
  return worth;
}

int bandOf(int level) {
  // The ends belong to their bands: level 40 gives 0, level 41 gives 1. Levels must not exceed
  // 1000, or the index lies past the last band.
  return static_cast<int>(
      std::find_if(bandEnds.begin(), bandEnds.end(), [level](int end) { return level <= end; }) -
      bandEnds.begin());
}

void Ledger::book(const std::string& source, int level, Time now, const Entry& entry) {
  const auto& [before, after, gain] = entry;
  Band& band = bands[bandOf(level)];
  // A time of 0 stands for a band in which nothing has been booked yet.
  if (band.first == 0) band.first = now;
  band.last = now;
  band.stock = after;
  const auto isMore = [&](const auto& held) {
    const auto old = entry.before.find(held.first);
    return held.second > (old == entry.before.end() ? 0 : old->second);
  };
  // Tanks count when they come. What only costs makes nobody poorer: they bought something that
  // doesn't count here.
  const bool isTrade = source == "decompose" || source == "paid draws";
  // A loss is booked too as long as some count rose: 50 diamonds paid for goods worth 30 book -20.
  // If nothing rose, the payment leaves the source's worth as it was.
  if (!isTrade && (gain > 0 || std::ranges::any_of(after, isMore))) band.worth[source] += gain;
  // A currency may be missing on either side.
  Amounts change = after;
  // The subtraction creates a missing currency at 0 first, so one that was used up entirely still
  // shows as a loss.
  for (const auto& [currency, amount] : before) change[currency] -= amount;
  for (const auto& [currency, amount] : change) {
    if (amount == 0) continue;
    // What decomposed equipment gives back was never spent.
    if (source == "decompose" && !currency.ends_with("iron") && amount > 0) {
      // Taken off what "equip" has spent, so that the refund doesn't look like income. The iron
      // goes on to be booked as a gain of "decompose".
      band.flows[currency]["equip"].out -= amount;
      continue;
    }
    Flow& flow = band.flows[currency][source];
    (amount > 0 ? flow.in : flow.out) += std::abs(amount);
    Time& first = amount > 0 ? uses[currency].gained : uses[currency].spent;
    if (first == 0) first = now;
  }
}

void Ledger::reach(int stage, Time now) {
  // The first stage reached only starts the measuring, as there is no earlier time to compare it
  // with.
  if (lastTime_ != 0) waits.push_back({stage, now - lastTime_});
  lastStage_ = stage;
  lastTime_ = now;
}
