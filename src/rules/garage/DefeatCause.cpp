#include "rules/garage/DefeatCause.h"

#include <algorithm>
#include <initializer_list>

#include "rules/TankModel.h"
#include "rules/data/Tables.h"
#include "rules/garage/Embattle.h"
#include "rules/garage/Odds.h"
#include "rules/garage/PowerLeft.h"
#include "rules/garage/TankStrength.h"

namespace {

using enum AttributeType;
using Change = BattleReport::Change;

constexpr uint64_t triesPerCause = 24;  // each with luck of its own

int64_t sum(const Formation& side, AttributeType type) {
  int64_t sum = 0;
  for (const auto& fighter : side) sum += fighter ? fighter->attributes[type] : 0;
  return sum;
}

int64_t sumLeft(const Formation& side, AttributeType type) {
  int64_t left = sum(side, type);
  if (type != Hp) return left;
  for (const auto& fighter : side) left -= fighter ? fighter->lostHp : 0;
  return left;
}

int tanksIn(const Formation& side) {
  return int(std::ranges::count_if(side, [](const auto& fighter) { return fighter.has_value(); }));
}

void scale(Formation& side, AttributeType type, int64_t part, int64_t whole) {
  for (auto& fighter : side) {
    if (!fighter) continue;
    fighter->attributes[type] = fighter->attributes[type] * part / whole;
    if (type == Hp) fighter->lostHp = fighter->lostHp * part / whole;
  }
}

// Lowers what the enemy's tanks have more of on average. False if there is nothing.
bool level(const Formation& own, Formation& enemy, std::initializer_list<AttributeType> types) {
  bool hadMore = false;
  for (const AttributeType type : types) {
    const int64_t ours = sum(own, type) * tanksIn(enemy), theirs = sum(enemy, type) * tanksIn(own);
    if (theirs <= ours) continue;
    scale(enemy, type, ours, theirs);
    hadMore = true;
  }
  return hadMore;
}

// "敌方攻击高出12%"
std::string advantage(const std::string& what, int64_t own, int64_t enemy) {
  own = std::max<int64_t>(1, own);
  const int64_t percent = (100 * (enemy - own) + own / 2) / own;
  return "敌方" + what + (percent > 0 ? "高出" + std::to_string(percent) + "%" : "略高");
}

class Inquest {
 public:
  Inquest(const Tables& tables, const FightRecord& fight, Side loser)
      : tables_(tables),
        seed_(fight.seed),
        attacked_(loser == Side::Defender),
        places_(fight.type == BattleType::LoneHero ? 1 : int(formationSlots)),
        goesOn_(fight.type == BattleType::LegionWar),
        own_(attacked_ ? fight.defender.formation : fight.attacker.formation),
        enemy_(attacked_ ? fight.attacker.formation : fight.defender.formation),
        report_(replay(tables, fight)) {}

  DefeatCause run() {
    if (tanksIn(own_) == 0) return {"阵型里没有战车", ModuleType::Formation};
    if (!attacked_ && left(report_, false) > 0) {
      return {std::to_string(maxRounds) + "回合内没能全歼敌军"};
    }
    if (isMostlyWon()) return {"这次运气不佳，同样的仗多半能赢"};
    usual_ = outcome(own_, enemy_, attacked_);
    consider("双方势均力敌，敌方略胜一筹", 0);
    tryOwnFaults();
    tryStrength();
    tryRates();
    if (attacked_) consider("敌方进攻，抢先开火", outcome(own_, enemy_, false) - usual_);
    const double repaired = share(Change::Repair, true) - share(Change::Repair, false);
    consider("敌方边打边修，恢复了大量生命", repaired);
    return cause_;
  }

 private:
  void consider(std::string line, double gain, ModuleType remedy = ModuleType::None) {
    if (gain <= most_) return;
    most_ = gain;
    cause_ = {std::move(line), remedy};
  }

  template <class Alter>
  void tryWithout(std::string line, Alter alter, ModuleType remedy = ModuleType::None) {
    Formation own = own_, enemy = enemy_;
    alter(own, enemy);
    consider(std::move(line), outcome(own, enemy, attacked_) - usual_, remedy);
  }

  void tryOwnFaults() {
    if (const int places = places_ - tanksIn(own_)) {
      tryWithout(
          goesOn_ ? "出战战车少了" + std::to_string(places) + "辆"
                  : "阵型有" + std::to_string(places) + "个空位",
          [](Formation& own, Formation&) {
            const auto weakest = *std::ranges::min_element(own, [](const auto& a, const auto& b) {
              return a && (!b || a->attributes[Attack] < b->attributes[Attack]);
            });
            for (auto& fighter : own) {
              if (!fighter) fighter = weakest;
            }
          },
          goesOn_ ? ModuleType::None : ModuleType::Formation);
    }
    tryWithout("有战车带着损伤出战", [](Formation& own, Formation&) {
      for (auto& fighter : own) {
        if (fighter) fighter->lostHp = 0;
      }
    });
    if (places_ > 1) tryLines();
  }

  void tryLines() {
    TankPlaces places{};
    for (size_t slot = 0; slot < places.size(); ++slot) {
      if (own_[slot]) places[slot] = own_[slot]->tank;
    }
    TankPlaces better = places;
    TankId first{};  // that stands in the wrong line
    for (const TankId tank : places) {
      const TankPlaces moved = inOwnLine(tables_, better, tank);
      if (moved == better) continue;
      better = moved;
      if (first == TankId{}) first = tank;
    }
    if (first == TankId{}) return;
    const TankModel& model = tables_.of<TankModel>().at(first);
    tryWithout(
        model.name +
            (model.type == TankClass::Gun ? "站在前排，火力发挥不出来" : "站在后排，没有顶在前面"),
        [&](Formation& own, Formation&) {
          for (size_t slot = 0; slot < places.size(); ++slot) {
            own[slot] = own_[size_t(std::ranges::find(places, better[slot]) - places.begin())];
          }
        },
        ModuleType::Formation);
  }

  // What the player lacks for an empty place or damage isn't the enemy's strength.
  void tryStrength() {
    const auto tryAdvantage = [&](std::string line, int64_t own, int64_t enemy,
                                  std::initializer_list<AttributeType> types) {
      own = own * places_ / tanksIn(own_);
      if (own >= enemy) return;
      tryWithout(std::move(line), [&](Formation&, Formation& side) {
        for (const AttributeType type : types) scale(side, type, own, enemy);
      });
    };
    const int64_t power = powerLeft(enemy_);
    tryAdvantage(advantage("战力", powerLeft(own_), power), fightPower(own_), power,
                 {Attack, Defence, Hp});
    for (const AttributeType type : {Attack, Defence, Hp}) {
      const int64_t enemy = sumLeft(enemy_, type);
      tryAdvantage(advantage(nameOf(type), sumLeft(own_, type), enemy), sum(own_, type), enemy,
                   {type});
    }
  }

  void tryRates() {
    const auto tryRate = [&](std::string line, std::initializer_list<AttributeType> types) {
      Formation enemy = enemy_;
      if (!level(own_, enemy, types)) return;
      consider(std::move(line), outcome(own_, enemy, attacked_) - usual_);
    };
    if (const int misses = count(Change::Miss, true)) {
      tryRate("敌方闪避了" + std::to_string(misses) + "次射击", {Hit, Dodge});
    }
    if (const int hits = count(Change::Critical, false)) {
      tryRate("敌方打出" + std::to_string(hits) + "次暴击",
              {Critical, Resistance, CriticalDamage, CriticalArmour});
    }
    tryRate("敌方穿深更高，我方装甲挡不住", {Penetration});
    tryRate("敌方穿深抵抗更高，我方火力打了折扣", {PenetrationResistance});
    tryRate("敌方开战时士气更高", {Morale});
  }

  bool isMostlyWon() const {
    const double odds =
        attacked_ ? 100 - oddsOf(tables_, enemy_, own_) : oddsOf(tables_, own_, enemy_);
    return odds >= goodOdds;
  }

  // What the player has left on average, less what the enemy has, each as a part of the whole.
  double outcome(const Formation& own, const Formation& enemy, bool attacked) const {
    double all = 0;
    for (uint64_t i = 0; i < triesPerCause; ++i) {
      const BattleReport report = again(own, enemy, attacked, i);
      all += double(left(report, attacked)) / double(sum(own, Hp)) -
             double(left(report, !attacked)) / double(sum(enemy, Hp));
    }
    return all / triesPerCause;
  }

  BattleReport again(const Formation& own, const Formation& enemy, bool attacked,
                     uint64_t luck) const {
    return ::fight(tables_, attacked ? enemy : own, attacked ? own : enemy, seed_ + luck);
  }

  static int64_t left(const BattleReport& report, bool ofDefender) {
    int64_t left = 0;
    for (size_t slot = 0; slot < formationSlots; ++slot) {
      left += report.hp[slot + (ofDefender ? formationSlots : 0)];
    }
    return left;
  }

  // What happened to the enemy's or the player's own tanks.
  template <class See>
  void each(Change change, bool toEnemy, See see) const {
    for (const BattleReport::Effect& effect : report_.effects) {
      const bool isOwn = (effect.place >= formationSlots) == attacked_;
      if (effect.change == change && isOwn != toEnemy) see(effect);
    }
  }
  int count(Change change, bool toEnemy) const {
    int count = 0;
    each(change, toEnemy, [&](const auto&) { ++count; });
    return count;
  }
  double share(Change change, bool toEnemy) const {
    int64_t amount = 0;
    each(change, toEnemy, [&](const auto& effect) { amount += effect.amount; });
    return double(amount) / double(sum(toEnemy ? enemy_ : own_, Hp));
  }

  const Tables& tables_;
  const uint64_t seed_;
  const bool attacked_;
  const int places_;   // that the player may fill
  const bool goesOn_;  // with those whom an earlier fight has left
  const Formation &own_, &enemy_;
  const BattleReport report_;
  double usual_ = 0, most_ = -2;
  DefeatCause cause_;
};

}  // namespace

DefeatCause whyLost(const Tables& tables, const FightRecord& fight, Side loser) {
  return Inquest(tables, fight, loser).run();
}
