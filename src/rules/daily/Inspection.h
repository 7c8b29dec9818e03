#pragma once

#include <array>
#include <optional>

#include "rules/Holdings.h"
#include "rules/Player.h"
#include "rules/Refusal.h"
#include "rules/Time.h"

// Four troops are inspected once a day each: refined iron at a fixed price.
struct TroopOffer {
  AwardEntry price, gain;
};
constexpr std::array<TroopOffer, 4> troopOffers{{
    {{250'000, AwardType::Silver, 0}, {25, AwardType::BlueIron, 0}},
    {{20, AwardType::Diamond, 0}, {5, AwardType::PurpleIron, 0}},
    {{50, AwardType::Diamond, 0}, {5, AwardType::OrangeIron, 0}},
    {{100, AwardType::Diamond, 0}, {10, AwardType::OrangeIron, 0}},
}};

struct Inspection {
  static constexpr const char* section = "inspection";
  std::array<DailyCount, troopOffers.size()> made;
  void fields(auto& f) { f("made", made); }
};

constexpr Refusal inspected{2621};

// Troops count from 0.
inline bool isInspected(const Player& player, size_t troop, Time now) {
  return player.get<Inspection>().made.at(troop).today(now) > 0;
}
inline int inspectionsLeft(const Player& player, Time now) {
  int left = 0;
  for (size_t troop = 0; troop < troopOffers.size(); ++troop) {
    left += !isInspected(player, troop, now);
  }
  return left;
}
inline std::optional<Refusal> whyNotInspect(const Player& player, size_t troop, Time now) {
  if (isInspected(player, troop, now)) return inspected;
  return whyNotPay(player, AwardList{troopOffers.at(troop).price}, now);
}
