#include "tools/balance/Ledger.h"

#include <algorithm>
#include <cmath>

#include "rules/Commander.h"
#include "rules/Holdings.h"

Amounts amountsOf(const Player& player) {
  Amounts amounts = player.get<Commander>().resources;
  const Armoury& armoury = player.get<Armoury>();
  const auto ofLevel = [](int level) { return int64_t{1} << 2 * (level - 1); };  // four make one
  for (const auto& [kind, levels] : armoury.alloys) {
    for (const auto& [level, count] : levels) {
      amounts[AwardType::AttackAlloy] += count * ofLevel(level);
    }
  }
  for (const auto& [kind, count] : armoury.fragments) amounts[AwardType::EquipFragment] += count;
  for (const auto& [kind, count] : player.get<WarSouls>().souls) {
    amounts[AwardType::WarSoul] += count;
  }
  if (const auto crew = player.get<Barracks>().crew.size()) {
    amounts[AwardType::Crew] = static_cast<int64_t>(crew);
  }
  return amounts;
}

const char* nameOf(AwardType currency) {
  switch (currency) {
    case AwardType::Diamond:
      return "diamonds";
    case AwardType::Energy:
      return "energy";
    case AwardType::Item:
      return "of an item";
    case AwardType::Silver:
      return "silver";
    case AwardType::TankExpCard:
      return "experience cards";
    case AwardType::TechBook:
      return "technology books";
    case AwardType::BlueIron:
      return "blue iron";
    case AwardType::PurpleIron:
      return "purple iron";
    case AwardType::OrangeIron:
      return "orange iron";
    case AwardType::ExpeditionCoin:
      return "expedition coins";
    case AwardType::Whisky:
      return "whisky";
    case AwardType::EquipFragment:
      return "equipment fragments";
    case AwardType::AttackAlloy:
      return "alloys";
    case AwardType::AdvanceMaterial:
      return "advance material";
    case AwardType::Prestige:
      return "prestige";
    case AwardType::WarSoul:
      return "war souls";
    case AwardType::SoulFragment:
      return "soul fragments";
    case AwardType::Crew:
      return "crew";
    case AwardType::SupplyPoint:
      return "supply points";
    case AwardType::Reputation:
      return "reputation";
    default:
      return "others";
  }
}

double worthOf(AwardType currency, int level) {
  switch (currency) {
    case AwardType::Diamond:
    case AwardType::TankExpCard:
    case AwardType::TechBook:
      return 1;
    case AwardType::Silver:
      return 1. / (300 * level);
    case AwardType::BlueIron:
    case AwardType::Energy:
      return 1 / 2.5;
    case AwardType::PurpleIron:
      return 4;
    case AwardType::OrangeIron:
    case AwardType::EquipFragment:
      return 10;
    case AwardType::AdvanceMaterial:
      return 1 / 5.;
    case AwardType::Prestige:
    case AwardType::SoulFragment:
    case AwardType::Reputation:
      return 1 / 10.;
    case AwardType::ExpeditionCoin:
      return 1 / 17.;
    case AwardType::Whisky:
      return 1 / 50.;
    case AwardType::AttackAlloy:
      return 3;
    default:
      return 0;
  }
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
