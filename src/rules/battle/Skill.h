#pragma once

#include <string>

#include "rules/Ids.h"
#include "rules/data/Record.h"

// Whom a skill strikes.
enum class SkillTarget : int {
  Opposite = 1,  // the tank in front of the shooter
  Rear,          // the same in the rear line
  Weakest,       // with the fewest hit points left
  Strongest,     // with the highest attack
  Column,        // the opposite one and the one behind it
  Line,          // the whole line of the opposite one
  Two,           // two at random
  All,
};

// What a skill does besides when morale releases it.
enum class SkillEffect : int {
  None,
  BreakArmour,  // the target's defence falls by `amount` thousandths for the rest of the battle
  Frighten,     // the target loses `amount` morale
  Repair,       // the shooter regains `amount` thousandths of the damage it did
  RepairAll,    // its whole side regains `amount` thousandths of its full hit points
  Inspire,      // the others of its side gain `amount` morale
  Pierce,       // ignores `amount` thousandths of the target's defence
  Disable,      // the target misses its next turn with a chance of `amount` thousandths
};

// One way to shoot. Any skill can be a tank's ordinary one or the one that its morale releases.
struct Skill {
  static constexpr const char* table = "skill";
  static constexpr int releasedForce = 2000;  // thousandths of the ordinary damage

  SkillId id;
  std::string name;
  SkillTarget target;
  int power;  // damage in thousandths
  SkillEffect effect;
  int amount;

  // "对正面目标造成100%伤害"
  std::string ordinaryText() const;
  std::string releasedText() const;

  static Skill read(const Record& record);
};
