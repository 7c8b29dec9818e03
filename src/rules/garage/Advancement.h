#pragma once

#include <array>
#include <optional>
#include <string>

#include "rules/Attributes.h"
#include "rules/Ids.h"
#include "rules/Refusal.h"
#include "rules/Time.h"
#include "rules/data/Record.h"

class Player;
class Tables;

// One advancement level, the same for every tank.
struct AdvanceLevel {
  static constexpr const char* table = "advance_common_attr";

  int id;  // the level, from 1
  int requiredTankLevel;
  bool open;
  Attributes bonus;
  int64_t silver, material, purpleIron, orangeIron, reputation;

  static AdvanceLevel read(const Record& record);
};

// What a tank gains at one of its advancement levels, besides that level's bonus.
struct AdvanceSpecial {
  static constexpr const char* table = "advance_special_attr";

  int id;
  AttributeType type;
  int amount;  // for a star-up this is the tank's id
  std::string name;

  std::string text() const;  // "迅猛攻击　攻击+700"

  static AdvanceSpecial read(const Record& record);
};

// How one tank advances. Tanks without a row don't.
struct AdvancePlan {
  static constexpr const char* table = "advance_grow_up";

  TankId id;
  int maxLevel;
  std::array<int, 12> specials;  // by level, 0 for none
  AwardType iron{};              // the kind that it costs, 0 for none

  static AdvancePlan read(const Record& record);
};

// The level after this one; null if the tank can't advance further.
const AdvanceLevel* nextAdvance(const Tables& tables, TankId tank, int advance);
AwardList advancePrice(const AdvancePlan& plan, const AdvanceLevel& level);
// Null if the tank gains none at this level.
const AdvanceSpecial* advanceSpecial(const Tables& tables, TankId tank, int advance);

// All that a tank gained on its way to this advancement level; each level adds to those before it.
Attributes advanceBonus(const Tables& tables, TankId tank, int advance);

constexpr Refusal fullyAdvanced{1503};
constexpr Refusal tankLevelTooLow{1504};
constexpr Refusal neverAdvances{1505};

std::optional<Refusal> whyNotAdvance(const Tables& tables, const Player& player, TankId tank,
                                     Time now);
