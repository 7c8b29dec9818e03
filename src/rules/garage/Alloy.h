#pragma once

#include <optional>
#include <string>
#include <vector>

#include "rules/Attributes.h"
#include "rules/AwardEntry.h"
#include "rules/Holdings.h"
#include "rules/data/Record.h"

class Tables;

// An alloy of one kind and level, a row of `alloy`.
struct Alloy {
  static constexpr const char* table = "alloy";

  std::string id;  // "2_3" is the third level of the defence alloy
  std::string name;
  int64_t amount;  // added to the attribute of its kind

  static Alloy read(const Record& r) {
    return {std::string(r.key()), r.text("name"), r.integer<int64_t>("plus")};
  }
  static AttributeType attribute(AwardType kind) {
    return AttributeType{static_cast<int>(kind) - 14};
  }
  static std::string key(AwardType kind, int level) {
    return std::to_string(static_cast<int>(kind) - 14) + "_" + std::to_string(level);
  }
};

// Each piece of equipment has a slot for each kind.
constexpr AwardType alloyOf(size_t slot) {
  return AwardType{static_cast<int>(AwardType::AttackAlloy) + static_cast<int>(slot)};
}

constexpr bool isAlloy(AwardType type) {
  return type >= AwardType::AttackAlloy && type <= AwardType::HpAlloy;
}
// Whether goods are alloys, or a chest with nothing else in it.
bool bringAlloys(const Tables& tables, const AwardEntry& goods);

// A row of `alloy_level`.
struct AlloyLevel {
  static constexpr const char* table = "alloy_level";

  int id;
  int64_t next;   // experience needed for the next level
  int64_t total;  // experience in an alloy of this level

  static AlloyLevel read(const Record& r) {
    return {r.id(), r.integer<int64_t>("exp"), r.integer<int64_t>("total_exp")};
  }
};

constexpr Refusal alloyAtItsTop{2502};

// How many others of its kind and level an alloy takes in to rise a level; 0 at the highest one.
int64_t othersToRise(const Tables& tables, int level);
std::optional<Refusal> whyNotRaise(const Tables& tables, const Player& player, AwardType kind,
                                   int level, bool mounted);

// An alloy in store that would be better in a slot than the one there.
struct AlloyMove {
  PieceId piece{};
  size_t slot = 0;
  int level = 0;
};
// The moves that put the best alloys into the formation's equipment, in order.
std::vector<AlloyMove> betterAlloys(const Player& player);
