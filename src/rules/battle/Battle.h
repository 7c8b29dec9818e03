#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <vector>

#include "rules/Attributes.h"
#include "rules/Ids.h"
#include "rules/TankModel.h"

class Tables;

// The rules of a battle
//
// Slots 1 to 3 are a side's front line, 4 to 6 its rear line; 1 and 4, 2 and 5, 3 and 6 stand in
// one column and face the enemy's column of the same numbers. In each round the tanks move by slot,
// the attacker's before the defender's. A shot goes at the enemy opposite, or the next one in its
// line; the rear line is safe from it until the front line has fallen, but not from every skill.
//
// Damage grows with attack and shrinks with the target's defence; penetration against the
// resistance to it, critical hits, talents and a little luck scale it. Each shot, hit taken and
// enemy destroyed brings a point of morale. With four points a tank releases its second skill, at
// twice the force and with a further effect.
//
// Each class has its place: heavy tanks take less damage in the front line, guns do more in the
// rear line, medium tanks start with two points of morale, light tanks are hard to hit.
//
// The attacker has twenty rounds to win.

constexpr int maxRounds = 20;
constexpr int fullMorale = 4;

// A tank as it enters a battle.
struct Fighter {
  TankId tank{};  // decides its picture
  TankClass type{};
  QualityType quality = QualityType::White;
  int level = 1;
  SkillId commonSkill{};
  SkillId compatSkill{};
  TalentId talent{};
  Attributes attributes;    // total
  int64_t lostHp = 0;       // hit points lost in earlier battles
  int firstRoundCover = 0;  // thousandths less damage taken in the first round

  void fields(auto& f) {
    f("tank", tank), f("type", type), f("quality", quality), f("level", level);
    f("commonSkill", commonSkill), f("compatSkill", compatSkill), f("talent", talent);
    f("attributes", attributes), f("lostHp", lostHp);
    f("firstRoundCover", firstRoundCover);
  }
};

int startMorale(const Fighter& fighter);

constexpr size_t formationSlots = 6;
using Formation = std::array<std::optional<Fighter>, formationSlots>;

enum class Side : uint8_t { Attacker, Defender };

// What happens in a battle, for the screen that plays it back. Places 0 to 5 are the attacker's
// slots 1 to 6, places 6 to 11 the defender's.
struct BattleReport {
  static constexpr size_t places = 2 * formationSlots;

  enum class Change : uint8_t { Miss, Hit, Critical, Repair, Morale };

  // One thing that befalls a tank.
  struct Effect {
    uint8_t place;
    Change change;
    uint8_t morale;  // after the effect
    int64_t amount;  // hit points lost or repaired, or morale
    int64_t hp;      // after the effect; 0 is a destroyed tank
  };

  enum class Move : uint8_t { Shot, Release, Disabled };

  // One tank's turn.
  struct Action {
    uint8_t round;  // from 1
    uint8_t place;
    Move move;
    uint8_t morale;  // after the action
    uint16_t firstEffect, endEffect;
  };

  Side winner = Side::Defender;
  int rounds = 0;
  std::vector<Action> actions;
  std::vector<Effect> effects;           // of all actions, in order
  std::array<int64_t, places> hp{};      // at the end
  std::array<int64_t, places> damage{};  // dealt by each tank
};

// The same sides and seed give the same battle on every machine, so that these are all that a
// replay needs.
BattleReport fight(const Tables& tables, const Formation& attacker, const Formation& defender,
                   uint64_t seed);
