#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

// What an award entry gives: an amount of a resource, or an object that its `id` names.
enum class AwardType : int {
  Diamond = 1,
  Energy = 2,
  Silver = 3,
  TankExpCard = 4,
  TechBook = 5,
  BlueIron = 6,
  PurpleIron = 7,
  OrangeIron = 8,
  ExpeditionCoin = 9,
  Whisky = 10,
  Tank = 11,
  Equip = 12,
  EquipFragment = 13,
  Item = 14,
  AttackAlloy = 15,
  DefenceAlloy = 16,
  HpAlloy = 17,
  AdvanceMaterial = 20,
  Prestige = 21,
  WarSoul = 22,
  SoulFragment = 23,
  Crew = 25,
  SupplyPoint = 27,
  Reputation = 28,
  Contribution = 31,  // earned in the legion
};

// Whether players hold an amount of it and not single objects. Prices name their currency by these
// codes.
constexpr bool isResource(AwardType type) {
  const int code = static_cast<int>(type);
  return (code >= 1 && code <= 10) || type == AwardType::AdvanceMaterial ||
         type == AwardType::Prestige || type == AwardType::SoulFragment ||
         type == AwardType::SupplyPoint || type == AwardType::Reputation ||
         type == AwardType::Contribution;
}

// One award, price or gift.
struct AwardEntry {
  int64_t num = 0;
  AwardType type{};
  int id = 0;  // the object within its kind, 0 for a plain amount

  bool operator==(const AwardEntry&) const = default;
  void fields(auto& f) { f("num", num), f("type", type), f("id", id); }
};

using AwardList = std::vector<AwardEntry>;

// Awards of one kind become one entry.
inline void add(AwardList& all, const AwardList& more) {
  for (const AwardEntry& award : more) {
    const auto same = std::find_if(all.begin(), all.end(), [&](const AwardEntry& other) {
      return other.type == award.type && other.id == award.id;
    });
    if (same == all.end())
      all.push_back(award);
    else
      same->num += award.num;
  }
}
