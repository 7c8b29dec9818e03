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
  int64_t amount;  // of the attribute that it raises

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

// A row of `alloy_level`.
struct AlloyLevel {
  static constexpr const char* table = "alloy_level";

  int id;
  int64_t next;   // experience from this level to the next
  int64_t total;  // of an alloy of this level

  static AlloyLevel read(const Record& r) {
    return {r.id(), r.integer<int64_t>("exp"), r.integer<int64_t>("total_exp")};
  }
};

constexpr Refusal alloyAtItsTop{2502};

// An alloy rises a level by taking in others like it. This many, 0 at the highest level.
int64_t othersToRise(const Tables& tables, int level);
std::optional<Refusal> whyNotRaise(const Tables& tables, const Player& player, AwardType kind,
                                   int level, bool mounted);

// An alloy in store that would be better in a slot than the one there.
struct AlloyMove {
  PieceId piece{};
  size_t slot = 0;
  int level = 0;
};
// What puts the best ones into the equipment of the formation, one after the other.
std::vector<AlloyMove> betterAlloys(const Player& player);
