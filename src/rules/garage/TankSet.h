#pragma once

#include <array>
#include <map>
#include <string>
#include <vector>

#include "rules/Attributes.h"
#include "rules/AwardEntry.h"
#include "rules/Ids.h"
#include "rules/Player.h"
#include "rules/Refusal.h"
#include "rules/Time.h"
#include "rules/data/Record.h"
#include "rules/data/Table.h"

class Tables;

// A player who has ever had all tanks of a set may activate it and raise it star by star. It
// strengthens all their tanks for good. A row of `achievement`.
struct TankSet {
  static constexpr const char* table = "achievement";
  SetId id{};
  std::string name{};
  int place = 0;
  std::vector<TankId> tanks{};

  static constexpr auto order = &TankSet::place;
  static TankSet read(const Record& record);
};
extern template class Table<TankSet>;

// What a set gives at a star, a row of `achievement_plus`.
struct SetStar {
  static constexpr const char* table = "achievement_plus";
  struct Bonus {
    AttributeType type{};  // None for an empty slot
    int64_t amount = 0;
  };
  std::string id;  // "12_3" is the third star of set 12
  std::array<Bonus, 3> bonuses;
  AwardEntry next;  // what the step to the next star costs

  static SetStar read(const Record& record);
  static std::string key(SetId set, int star) {
    return std::to_string(static_cast<int>(set)) + "_" + std::to_string(star);
  }
  Attributes sum() const;
};

constexpr int highestSetStar = 5;
const char* nameOfStar(int star);  // "未达成", "初级"...

struct SetStars {
  static constexpr const char* section = "tankSets";
  std::map<SetId, int> stars;  // only activated ones
  void fields(auto& f) { f("stars", stars); }
};

int starOf(const Player& player, SetId set);
int tanksHad(const Player& player, const TankSet& set);

constexpr Refusal setIncomplete{3201};
constexpr Refusal setAtItsTop{3202};
// Asks for the next star; the first one activates the set.
std::optional<Refusal> whyNotRaiseSet(const Tables& tables, const Player& player, SetId set,
                                      Time now);
// Empty for the first star.
AwardList priceOfStar(const Tables& tables, const Player& player, SetId set);

// What all tanks of the player gain from sets, and from each tank and crew member they ever had.
Attributes setBonus(const Tables& tables, const Player& player, TankId tank);
Attributes catalogueBonus(const Tables& tables, const Player& player, TankId tank);
Attributes crewCatalogueBonus(const Tables& tables, const Player& player, TankId tank);
