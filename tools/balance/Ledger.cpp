#include "tools/balance/Ledger.h"

#include <algorithm>
#include <cmath>

#include "rules/Commander.h"
#include "rules/Holdings.h"

namespace {

struct Currency {
  std::string name;
  double worth;  // of one, in diamonds; of silver at level 1
};

const std::map<AwardType, Currency>& currencies() {
  using enum AwardType;
  static const std::map<AwardType, Currency> all = {
      {Diamond, {"diamonds", 1}},
      {Energy, {"energy", 1 / 2.5}},
      {Silver, {"silver", 1 / 300.}},
      {TankExpCard, {"experience cards", 1}},
      {TechBook, {"technology books", 1}},
      {BlueIron, {"blue iron", 1 / 2.5}},
      {PurpleIron, {"purple iron", 4}},
      {OrangeIron, {"orange iron", 10}},
      {ExpeditionCoin, {"expedition coins", 1 / 17.}},
      {Whisky, {"whisky", 1 / 50.}},
      {EquipFragment, {"equipment fragments", 10}},
      {Item, {"of an item", 0}},
      {AttackAlloy, {"alloys", 3}},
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
  static std::map<std::string, std::pair<double, Purse::Amount>> all;
  return all;
}

double worthOf(const std::string& currency, int level) {
  const auto purse = purses().find(currency);
  if (purse != purses().end()) return purse->second.first;
  for (const auto& [type, known] : currencies()) {
    if (known.name == currency)
      return type == AwardType::Silver ? known.worth / level : known.worth;
  }
  return 0;
}

}  // namespace

Purse::Purse(const char* name, double worth, Amount amount) {
  purses()[name] = {worth, amount};
}

const char* nameOf(AwardType currency) {
  const auto known = currencies().find(currency);
  return known == currencies().end() ? "others" : known->second.name.c_str();
}

Amounts amountsOf(const Player& player) {
  Amounts amounts;
  for (const auto& [type, amount] : player.get<Commander>().resources) {
    amounts[nameOf(type)] = amount;
  }
  const auto sum = [&](AwardType type, const auto& held) {
    for (const auto& [kind, count] : held) amounts[nameOf(type)] += count;
  };
  const Armoury& armoury = player.get<Armoury>();
  sum(AwardType::EquipFragment, armoury.fragments);
  sum(AwardType::WarSoul, player.get<WarSouls>().souls);
  for (const auto& [kind, levels] : armoury.alloys) {
    for (const auto& [level, count] : levels) {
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

int bandOf(int level) {
  return static_cast<int>(
      std::find_if(bandEnds.begin(), bandEnds.end(), [level](int end) { return level <= end; }) -
      bandEnds.begin());
}

void Ledger::book(const std::string& source, int level, Time now, const Amounts& before,
                  const Amounts& after) {
  Band& band = bands[bandOf(level)];
  if (band.first == 0) band.first = now;
  band.last = now;
  band.stock = after;
  // A currency may be missing on either side.
  Amounts change = after;
  for (const auto& [currency, amount] : before) change[currency] -= amount;
  for (const auto& [currency, amount] : change) {
    if (amount == 0) continue;
    Flow& flow = band.flows[currency][source];
    (amount > 0 ? flow.in : flow.out) += std::abs(amount);
    if (amount > 0) band.worth[source] += double(amount) * worthOf(currency, level);
    Time& first = amount > 0 ? uses[currency].gained : uses[currency].spent;
    if (first == 0) first = now;
  }
}

void Ledger::reach(int stage, Time now) {
  if (lastTime_ != 0) waits.push_back({stage, now - lastTime_});
  lastStage_ = stage;
  lastTime_ = now;
}
