#pragma once

#include <array>
#include <bit>
#include <cstdint>

#include "rules/Random.h"
#include "rules/battle/Battle.h"
#include "rules/battle/Skill.h"
#include "rules/battle/Talent.h"

// A tank in the middle of a battle.
struct BattleTank {
  const Fighter* fighter = nullptr;
  const Skill* common = nullptr;
  const Skill* compat = nullptr;
  const Talent* talent = nullptr;
  int64_t fullHp = 0;
  int64_t hp = 0;
  int64_t attack = 0;
  int64_t defence = 0;
  int morale = 0;
  int destroyed = 0;  // number of enemies that this tank destroyed
  uint8_t place = 0;
  bool disabled = false;

  bool alive() const { return hp > 0; }
  bool wounded() const { return hp < fullHp / 2; }
  bool has(TalentType type) const { return talent->type == type; }
  bool inFront() const { return place % formationSlots < formationSlots / 2; }
  Side side() const { return place < formationSlots ? Side::Attacker : Side::Defender; }
  int64_t operator[](AttributeType type) const { return fighter->attributes[type]; }
};

// Places on the field, as a set.
class Places {
 public:
  Places() = default;
  explicit Places(unsigned bits) : bits_(bits) {}
  void add(unsigned place) { bits_ |= 1u << place; }
  void remove(unsigned place) { bits_ &= ~(1u << place); }
  bool has(unsigned place) const { return bits_ >> place & 1; }
  bool empty() const { return !bits_; }
  unsigned first() const { return static_cast<unsigned>(std::countr_zero(bits_)); }
  Places operator&(Places other) const { return Places(bits_ & other.bits_); }

  void each(auto&& visit) const {
    for (unsigned left = bits_; left; left &= left - 1) {
      visit(static_cast<unsigned>(std::countr_zero(left)));
    }
  }

 private:
  unsigned bits_ = 0;
};

// Who stands where, and whom a skill reaches.
class Lineup {
 public:
  Lineup(const Tables& tables, const Formation& attacker, const Formation& defender);

  BattleTank& at(unsigned place) { return tanks_[place]; }
  Places alive(Side side) const;
  void fall(const BattleTank& tank) { alive_.remove(tank.place); }

  Places targetsOf(const BattleTank& shooter, SkillTarget target, Random& random) const;

 private:
  void place(const Tables& tables, const Formation& formation, unsigned firstPlace);
  unsigned opposite(unsigned lane, Places nearLine, Places farLine) const;

  std::array<BattleTank, BattleReport::places> tanks_;
  Places alive_;
};
