#pragma once

#include <array>
#include <cstdint>
#include <optional>

#include "rules/Attributes.h"
#include "rules/AwardEntry.h"
#include "rules/Ids.h"
#include "rules/Player.h"
#include "rules/Refusal.h"
#include "rules/Time.h"

class Random;
class Record;
class Tables;

// The armament strengthens whichever tank stands at one place of the formation. Each arming offers
// a change, for better or worse, that the player may take over or leave.
enum class ArmamentKind : int { Force = 1, Precision };
constexpr int armamentKinds = 2;

using ArmedValues = std::array<int64_t, 3>;
// Which attributes the values of a kind are.
const std::array<AttributeType, 3>& attributesOf(ArmamentKind kind);

// An armament level, a row of `armed_forces_N`.
struct ArmamentLevel {
  struct Range {
    int64_t low, high;
  };
  int id;
  ArmedValues cap;
  int riseChance;  // this and the others in thousandths
  std::array<Range, 3> rise, fall;
  int capChance;        // chance that a rise ends at the cap
  int firstRiseChance;  // the rise's chance while all values are 0

  static ArmamentLevel read(const Record& record);
};

// What an arming at a level takes, a row of `armed_forces_consume_N`.
struct ArmamentPrice {
  int id;
  int commanderLevel;
  std::array<AwardList, 3> modes;  // books; books and silver; books and diamonds

  static ArmamentPrice read(const Record& record);
};

struct ArmamentState {
  int level = 1;
  ArmedValues values{};
  ArmedValues change{};  // offered by the last arming, all 0 for none
  void fields(auto& f) { f("level", level), f("values", values), f("change", change); }
};

struct Armaments {
  static constexpr const char* section = "armament";
  std::array<ArmamentState, armamentKinds> kinds;
  int slot = 1;  // of the formation, 1 to 6
  void fields(auto& f) { f("kinds", kinds), f("slot", slot); }
};

const ArmamentState& armamentOf(const Player& player, ArmamentKind kind);
const ArmamentLevel& levelOf(const Tables& tables, ArmamentKind kind, int level);
const ArmamentPrice& priceOf(const Tables& tables, ArmamentKind kind, int level);
// The commander's level from which this kind is open.
int openLevel(const Tables& tables, ArmamentKind kind);

constexpr std::array<int, 3> armingCounts = {1, 5, 10};                  // in one go
AwardList armingPrice(const ArmamentPrice& price, int mode, int count);  // mode 1 to 3

constexpr Refusal armamentComplete{3111};
constexpr Refusal nothingToReplace{3112};
std::optional<Refusal> whyNotArm(const Tables& tables, const Player& player, ArmamentKind kind,
                                 int mode, int count, Time now);
std::optional<Refusal> whyNotReplace(const ArmamentState& state);

struct Arming {
  ArmedValues change;
  int count;  // fewer than wanted if the caps are reached before
};
// Of several armings only the rises count, as if each had been judged by itself; if there is none,
// the last fall is offered.
Arming arm(const ArmamentLevel& level, const ArmedValues& values, int count, Random& random);
// Takes over the change; at all caps the next level begins.
void replaceArmament(const Tables& tables, ArmamentKind kind, ArmamentState& state);

Attributes armamentBonus(const Tables& tables, const Player& player, TankId tank);
