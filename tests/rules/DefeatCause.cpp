/*
 * Lets model players fight until the chosen side loses, then checks which cause whyLost names and,
 * in some tests, which module it offers as a remedy. The formations differ in one chosen respect,
 * so that a single cause should stand out. The lines are compared in the game's Chinese, often by
 * a telling part of them. The course of a fight depends on its seed, which lost searches for in a
 * fixed order, so results repeat from run to run.
 */
#include "rules/garage/DefeatCause.h"

#include <gmock/gmock.h>

#include "rules/garage/ModelPlayer.h"
#include "rules/garage/Odds.h"
#include "tests/rules/Shipped.h"

namespace {

using testing::HasSubstr;
using testing::Not;

Formation steady(int level) {
  return modelFormation(shippedTables(), level, Care::Steady);
}

// The first fight that this side loses.
FightRecord lost(const Formation& attacker, const Formation& defender, Side loser,
                 uint64_t seed = 0) {
  // This name hides the function fight, hence the `::` below. The search doesn't end if the loser
  // wins with each seed, so it needs a pairing that this side can lose.
  FightRecord fight{
      .seed = seed, .attacker = {.formation = attacker}, .defender = {.formation = defender}};
  while (::fight(shippedTables(), fight).winner == loser) ++fight.seed;
  return fight;
}

// The own side is the attacker and the one that loses; for a lost defence, call lost and whyLost
// directly.
DefeatCause causeOf(const Formation& own, const Formation& enemy) {
  return whyLost(shippedTables(), lost(own, enemy, Side::Attacker), Side::Attacker);
}

TEST(DefeatCause, IsTheStrongerEnemyIfNothingElseIsWrong) {
  EXPECT_THAT(causeOf(steady(40), steady(50)).line, HasSubstr("敌方战力高出"));
}

TEST(DefeatCause, NamesNoLeadOfZeroPercent) {
  Formation enemy = steady(56);
  for (auto& tank : enemy) {
    for (const auto type : {AttributeType::Attack, AttributeType::Defence, AttributeType::Hp}) {
      // A five-hundredth is 0.2 percent, which rounds to 0, so the line has to say 略高, slightly
      // higher, instead of a number.
      tank->attributes[type] += tank->attributes[type] / 500;
    }
  }
  EXPECT_THAT(causeOf(steady(56), enemy).line, HasSubstr("略高"));
}

TEST(DefeatCause, IsNoAdvantageThatAnEqualEnemyLacks) {
  for (const int level : {40, 60, 80, 107}) {
    EXPECT_THAT(causeOf(steady(level), steady(level)).line, Not(HasSubstr("更高"))) << level;
  }
}

TEST(DefeatCause, IsWhatThePlayerCanMendAtOnce) {
  Formation turned = steady(60);
  // Swaps the two halves: the same tanks fight, but those of the front line now stand in the back
  // one.
  std::rotate(turned.begin(), turned.begin() + formationSlots / 2, turned.end());
  const DefeatCause lines = causeOf(turned, steady(60));
  EXPECT_THAT(lines.line, HasSubstr("站在"));
  EXPECT_EQ(lines.remedy, ModuleType::Formation);

  Formation thin = steady(60);
  thin[0].reset();
  thin[4].reset();
  EXPECT_EQ(causeOf(thin, steady(60)).line, "阵型有2个空位");
  // In a war they may have fallen in the fight before.
  FightRecord war = lost(thin, steady(60), Side::Attacker);
  war.type = BattleType::LegionWar;
  const DefeatCause fewer = whyLost(shippedTables(), war, Side::Attacker);
  EXPECT_EQ(fewer.line, "出战战车少了2辆");
  EXPECT_EQ(fewer.remedy, ModuleType::None);

  Formation damaged = steady(60);
  // Multiplied before it is divided, as 2 / 3 alone is 0 in integers; each tank starts with about
  // a third of its life.
  for (auto& tank : damaged) tank->lostHp = tank->attributes[AttributeType::Hp] * 2 / 3;
  EXPECT_EQ(causeOf(damaged, steady(60)).line, "有战车带着损伤出战");
}

TEST(DefeatCause, IsNotTheFormationWhereOneTankFightsAlone) {
  const auto alone = [](int level, size_t tank) {
    Formation side;
    // The tank goes into slot 1 wherever it came from, so tank 4 leaves the back line, and the
    // other slots stay empty. Neither may be named as the cause.
    side[1] = steady(level)[tank];
    return side;
  };
  for (const size_t tank : {1, 4}) {  // of the front line and of the back one
    FightRecord fight = lost(alone(60, tank), alone(70, 1), Side::Attacker);
    fight.type = BattleType::LoneHero;
    const DefeatCause cause = whyLost(shippedTables(), fight, Side::Attacker);
    EXPECT_THAT(cause.line, HasSubstr("敌方")) << tank;
    EXPECT_EQ(cause.remedy, ModuleType::None) << tank;
  }
}

TEST(DefeatCause, IsWhereAnEnemyOfTheSamePowerIsBetter) {
  const auto with = [](AttributeType type, int64_t amount) {
    Formation formation = steady(60);
    for (auto& tank : formation) tank->attributes[type] += amount;
    return formation;
  };
  EXPECT_THAT(causeOf(steady(60), with(AttributeType::Dodge, 500)).line, HasSubstr("闪避了"));
  EXPECT_THAT(causeOf(steady(60), with(AttributeType::Critical, 700)).line, HasSubstr("次暴击"));
}

TEST(DefeatCause, CountsOnlyWhatADamagedEnemyHasLeft) {
  Formation enemy = steady(60);
  for (auto& tank : enemy) {
    int64_t& hp = tank->attributes[AttributeType::Hp];
    hp *= 4;
    // `hp` refers to the raised value: 1000 becomes 4000, of which 2000 are lost and 2000 left, so
    // the enemy leads by 100 percent and not by 300.
    tank->lostHp = hp / 2;
  }
  EXPECT_EQ(causeOf(steady(60), enemy).line, "敌方生命高出100%");
}

TEST(DefeatCause, IsLuckIfTheSameFightIsMostlyWon) {
  EXPECT_THAT(causeOf(steady(60), steady(59)).line, HasSubstr("运气"));
  Formation fragile = steady(60);  // hits hard, but mostly falls first
  for (auto& tank : fragile) {
    tank->attributes[AttributeType::Attack] *= 1.2;
    tank->attributes[AttributeType::Hp] *= 0.7;
  }
  EXPECT_THAT(causeOf(steady(60), fragile).line, HasSubstr("运气"));
  // Here the defender has the higher level and lost, so the cause is asked for from the other
  // side.
  const FightRecord raid = lost(steady(59), steady(60), Side::Defender);
  EXPECT_THAT(whyLost(shippedTables(), raid, Side::Defender).line, HasSubstr("运气"));
}

// The page of a defeat shows both.
TEST(DefeatCause, IsLuckOnlyWhereNoPowerIsMissing) {
  int lucks = 0;
  for (int percent = 90; percent <= 110; percent += 2) {
    Formation enemy = steady(60);
    for (auto& tank : enemy) {
      int64_t& hp = tank->attributes[AttributeType::Hp];
      hp = hp * percent / 100;
    }
    const bool isLuck = causeOf(steady(60), enemy).line.find("运气") != std::string::npos;
    EXPECT_EQ(isLuck, powerMissing(shippedTables(), steady(60), enemy) == 0) << percent;
    lucks += isLuck;
  }
  // Both outcomes must occur among the 11 steps, or the comparison above would prove little.
  EXPECT_GT(lucks, 0);
  EXPECT_LT(lucks, 11);
}

TEST(DefeatCause, IsNotLuckIfTheSameFightIsLostAsOften) {
  Formation equal = steady(60);
  while (oddsOf(shippedTables(), steady(60), equal, 400) > 50) {  // who shoots first has a lead
    for (auto& tank : equal) tank->attributes[AttributeType::Hp] *= 1.01;
  }
  int lucks = 0;
  // Takes a hundred lost fights; the wide steps keep one search from ending at the same seed as
  // the next, as long as a loss turns up within 1000 seeds.
  for (uint64_t seed = 0; seed < 100'000; seed += 1000) {
    const FightRecord fight = lost(steady(60), equal, Side::Attacker, seed);
    lucks += whyLost(shippedTables(), fight, Side::Attacker).line.find("运气") != std::string::npos;
  }
  EXPECT_EQ(lucks, 0);
}

}  // namespace
