/*
 * Plays a battle to its end and returns the record of it. A Fight serves a single battle and holds
 * its tanks, its random numbers and the growing report. run() goes through the rounds, turn()
 * chooses a tank's move, shoot() applies a skill to its targets and hit() settles one of them,
 * while small helpers change a tank and note the effect. All chance comes from one seeded
 * sequence, so adding, dropping or reordering a draw changes the rest of the battle for the same
 * seed.
 */
#include "rules/battle/Battle.h"

#include <algorithm>

#include "rules/battle/Lineup.h"

namespace {

using Change = BattleReport::Change;
using Move = BattleReport::Move;

// Rates and factors in thousandths.
constexpr int64_t baseHit = 900;
constexpr int64_t leastHit = 200;
constexpr int64_t criticalDamage = 2000;
constexpr int64_t lightDodge = 80;
constexpr int64_t heavyInFront = 200;
constexpr int64_t gunInRear = 200;
constexpr int64_t leastDamage = 200;
constexpr int64_t luckRange = 250;

// Multiplies before dividing to keep precision, then drops the fraction: share(1234, 200) is 246.
int64_t share(int64_t amount, int64_t thousandths) {
  return amount * thousandths / 1000;
}

class Fight {
 public:
  Fight(const Tables& tables, const Formation& attacker, const Formation& defender, uint64_t seed)
      : field_(tables, attacker, defender), random_(seed) {
    report_.actions.reserve(96);
    report_.effects.reserve(192);
  }

  BattleReport run() {
    while (!isOver() && report_.rounds < maxRounds) {
      ++report_.rounds;
      for (unsigned slot = 0; slot < formationSlots; ++slot) {
        // Slot 0 stands for places 0 and 6, so the attacker's tank moves first. Life is tested
        // just before the turn, since a tank may have fallen earlier in the round.
        for (const unsigned place : {slot, slot + unsigned{formationSlots}}) {
          if (field_.at(place).alive() && !isOver()) turn(field_.at(place));
        }
      }
    }
    const bool beaten = field_.alive(Side::Defender).empty();
    // When the rounds run out with both sides standing, the defender wins.
    report_.winner =
        beaten && !field_.alive(Side::Attacker).empty() ? Side::Attacker : Side::Defender;
    for (unsigned place = 0; place < BattleReport::places; ++place) {
      report_.hp[place] = std::max<int64_t>(0, field_.at(place).hp);
    }
    // Moves the report out, so run() can be called only once on a Fight.
    return std::move(report_);
  }

 private:
  bool isOver() const {
    return field_.alive(Side::Attacker).empty() || field_.alive(Side::Defender).empty();
  }

  void turn(BattleTank& tank) {
    // Taken before the repair, so that the repair belongs to this action. The effects run from
    // firstEffect up to, but not including, endEffect.
    const auto firstEffect = static_cast<uint16_t>(report_.effects.size());
    if (tank.has(TalentType::Repair)) repair(tank, share(tank.fullHp, tank.talent->amount));
    Move move = Move::Disabled;
    if (tank.disabled) {
      // The tank loses this one turn but keeps its morale, and its repair above has still taken
      // place.
      tank.disabled = false;
    } else if (tank.morale >= fullMorale) {
      move = Move::Release;
      // Spent before the shots, so that morale won by destroying enemies with this release counts
      // towards the next one.
      tank.morale = 0;
      shoot(tank, *tank.compat, true);
    } else {
      move = Move::Shot;
      shoot(tank, *tank.common, false);
      raise(tank, 1);
    }
    report_.actions.push_back({.round = static_cast<uint8_t>(report_.rounds),
                               .place = tank.place,
                               .move = move,
                               .morale = static_cast<uint8_t>(tank.morale),
                               .firstEffect = firstEffect,
                               .endEffect = static_cast<uint16_t>(report_.effects.size())});
  }

  void shoot(BattleTank& shooter, const Skill& skill, bool released) {
    int64_t done = 0;
    field_.targetsOf(shooter, skill.target, random_).each([&](unsigned place) {
      done += hit(shooter, field_.at(place), skill, released);
    });
    // Adds up the hit points really taken, over all targets. The Repair effect below draws on the
    // same sum: 500 done at an amount of 300 repairs up to 150.
    report_.damage[shooter.place] += done;
    if (!released) return;
    if (skill.effect == SkillEffect::Repair) repair(shooter, share(done, skill.amount));
    if (skill.effect != SkillEffect::RepairAll && skill.effect != SkillEffect::Inspire) return;
    field_.alive(shooter.side()).each([&](unsigned place) {
      BattleTank& friendly = field_.at(place);
      if (skill.effect == SkillEffect::RepairAll) {
        repair(friendly, share(friendly.fullHp, skill.amount));
      } else if (&friendly != &shooter) {
        changeMorale(friendly, skill.amount);
      }
    });
  }

  // Returns the damage.
  int64_t hit(BattleTank& shooter, BattleTank& target, const Skill& skill, bool released) {
    using enum AttributeType;
    const int64_t dodge =
        target[Dodge] + (target.fighter->type == TankClass::Light ? lightDodge : 0);
    // Against a light tank, with no hit or dodge attributes, 900 - 80 leaves 820 in a thousand.
    // However high the dodge, 200 remain.
    if (!chance(std::max(leastHit, baseHit + shooter[Hit] - dodge))) {
      record(target, Change::Miss, 0);
      return 0;
    }
    const int64_t marksman = shooter.has(TalentType::Marksman) ? shooter.talent->amount : 0;
    const bool critical = chance(shooter[Critical] + marksman - target[Resistance]);
    int64_t damage = baseDamage(shooter, target, skill, released);
    if (critical) {
      const int64_t more = shooter[CriticalDamage] - target[CriticalArmour];
      // Starting from double damage, 300 of critical damage against 500 of critical armour gives
      // 1800 thousandths. The floor of 1000 keeps a critical hit from doing less than a plain one.
      damage = share(damage, std::max<int64_t>(1000, criticalDamage + more));
    }
    // A hit costs at least one point and no more than the target has left, so hit points stop at 0
    // and surplus damage enters no total.
    damage = std::clamp<int64_t>(damage, 1, target.hp);
    target.hp -= damage;
    // Comes after the damage, so broken armour helps later hits but not this one. It also precedes
    // the morale for being hit: a frightened tank that drops to 0 still ends with a point.
    if (released) weaken(target, skill);
    if (target.alive()) {
      const bool spirited = target.has(TalentType::Spirit) && chance(target.talent->amount);
      raise(target, spirited ? 2 : 1);
    }
    // Noted before destroy(), so that the fall stands in the report ahead of the morale it costs
    // the enemy.
    record(target, critical ? Change::Critical : Change::Hit, damage);
    if (!target.alive()) destroy(shooter, target);
    return damage;
  }

  int64_t baseDamage(const BattleTank& shooter, const BattleTank& target, const Skill& skill,
                     bool released) {
    using enum AttributeType;
    int64_t defence = target.defence;
    // The two reductions follow one another: 1000 defence with 300 and then 200 thousandths off
    // becomes 700, then 560.
    if (released && skill.effect == SkillEffect::Pierce) defence -= share(defence, skill.amount);
    if (shooter.has(TalentType::Piercing)) defence -= share(defence, shooter.talent->amount);

    // Attack 300 against defence 100 gives 90000 / 400 = 225. The lower bound of 1 prevents a
    // division by zero.
    int64_t damage =
        shooter.attack * shooter.attack / std::max<int64_t>(1, shooter.attack + defence);
    // These two attributes count in per cent, unlike the thousandths elsewhere.
    damage = damage * (100 + shooter[Penetration]) / (100 + target[PenetrationResistance]);
    damage = share(damage, skill.power);
    if (released) damage = share(damage, Skill::releasedForce);
    damage = share(damage, 1000 + zeal(shooter));
    // However much cover adds up, a fifth of the damage comes through.
    damage = share(damage, std::max(leastDamage, 1000 - cover(target)));
    return share(damage, random_.between(1000 - luckRange, 1000 + luckRange));
  }

  // What place and talent add to the damage of a tank.
  int64_t zeal(const BattleTank& shooter) const {
    // The bonuses are summed, not multiplied: a gun in the rear with Hunter at 100 and two tanks
    // destroyed gets 200 + 200, so its damage is scaled by 1400 thousandths.
    int64_t more = 0;
    if (shooter.fighter->type == TankClass::Gun && !shooter.inFront()) more += gunInRear;
    const int amount = shooter.talent->amount;
    if (shooter.has(TalentType::FirstStrike) && report_.rounds == 1) more += amount;
    if (shooter.has(TalentType::Fury) && shooter.wounded()) more += amount;
    if (shooter.has(TalentType::Hunter)) more += amount * shooter.destroyed;
    return more;
  }

  // What they spare it.
  int64_t cover(const BattleTank& target) const {
    int64_t less = 0;
    if (target.fighter->type == TankClass::Heavy && target.inFront()) less += heavyInFront;
    if (report_.rounds == 1) less += target.fighter->firstRoundCover;
    const int amount = target.talent->amount;
    if (target.has(TalentType::Armour)) less += amount;
    if (target.has(TalentType::Toughness) && target.wounded()) less += amount;
    return less;
  }

  void weaken(BattleTank& target, const Skill& skill) {
    if (skill.effect == SkillEffect::BreakArmour) {
      // Takes a share of the present defence, so repeated hits wear it down by ever smaller steps;
      // nothing in the fight restores it.
      target.defence -= share(target.defence, skill.amount);
    } else if (skill.effect == SkillEffect::Frighten) {
      raise(target, -skill.amount);
    } else if (skill.effect == SkillEffect::Disable && chance(skill.amount)) {
      // A flag, not a count: being disabled again before its turn costs the tank no further one.
      target.disabled = true;
    }
  }

  void destroy(BattleTank& shooter, BattleTank& target) {
    // The fallen tank leaves the lineup first, so that the searches for living tanks no longer
    // find it.
    field_.fall(target);
    ++shooter.destroyed;
    raise(shooter, 1);
    if (!target.has(TalentType::LastStand)) return;
    field_.alive(shooter.side()).each([&](unsigned place) {
      // Takes morale from the shooter's whole side, including the point that the shooter has just
      // won.
      changeMorale(field_.at(place), -target.talent->amount);
    });
  }

  void repair(BattleTank& tank, int64_t amount) {
    amount = std::min(amount, tank.fullHp - tank.hp);
    // A tank at full strength leaves no effect in the report.
    if (amount <= 0) return;
    tank.hp += amount;
    record(tank, Change::Repair, amount);
  }

  void changeMorale(BattleTank& tank, int amount) {
    raise(tank, amount);
    // The amount noted is the one asked for, while the effect's morale is the result within its
    // limits: 3 raised by 2 is noted as amount 2, morale 4.
    record(tank, Change::Morale, amount);
  }

  static void raise(BattleTank& tank, int morale) {
    tank.morale = std::clamp(tank.morale + morale, 0, fullMorale);
  }

  // A rate of 0 or less never succeeds and one of 1000 or more always does, but a number is drawn
  // in either case.
  bool chance(int64_t thousandths) { return random_.between(0, 999) < thousandths; }

  // Copies the tank's present morale and hit points, so a change must be made before it is
  // recorded.
  void record(const BattleTank& tank, Change change, int64_t amount) {
    report_.effects.push_back({.place = tank.place,
                               .change = change,
                               .morale = static_cast<uint8_t>(tank.morale),
                               .amount = amount,
                               .hp = tank.hp});
  }

  Lineup field_;
  Random random_;
  BattleReport report_;
};

}  // namespace

BattleReport fight(const Tables& tables, const Formation& attacker, const Formation& defender,
                   uint64_t seed) {
  return Fight(tables, attacker, defender, seed).run();
}
