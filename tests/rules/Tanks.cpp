/*
 * Checks tanks, their advancement and their equipment against the shipped tables, so the numbers
 * expected here belong to the game's data and change with it. The first test follows references
 * from row to row; the others ask the advancement functions directly, or fill a Player's Garage
 * and Armoury by hand and compare the attributes that come out. Gains are measured as differences
 * between two such results.
 */
#include <gmock/gmock.h>

#include "rules/TankModel.h"
#include "rules/battle/Skill.h"
#include "rules/battle/Talent.h"
#include "rules/garage/Advancement.h"
#include "rules/garage/Equipment.h"
#include "rules/garage/TankStrength.h"
#include "tests/rules/Shipped.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using enum AttributeType;

const Tables& tables = shippedTables();

TEST(Tanks, NameOnlyWhatExists) {
  EXPECT_EQ(tables.of<TankModel>().size(), 132u);
  for (const auto& tank : tables.of<TankModel>()) {
    // at throws for a row that doesn't exist, so not throwing is the whole check.
    EXPECT_NO_THROW(tables.of<Skill>().at(tank.commonSkill)) << tank.name;
    EXPECT_NO_THROW(tables.of<Skill>().at(tank.compatSkill)) << tank.name;
    EXPECT_NO_THROW(tables.of<Talent>().at(tank.talent)) << tank.name;
  }
  for (const auto& plan : tables.of<AdvancePlan>()) {
    for (int level = 1; level <= plan.maxLevel; ++level) {
      const AdvanceSpecial* special = advanceSpecial(tables, plan.id, level);
      // Many levels may have no special, which is null. For StarUp the amount isn't a size but a
      // tank's id, and it must be that of the plan's own tank.
      if (!special || special->type != StarUp) continue;
      EXPECT_EQ(TankId{special->amount}, plan.id);
    }
  }
}

TEST(Advancement, AddsUpLevelByLevel) {
  const Attributes bonus = advanceBonus(tables, TankId{130}, 10);
  EXPECT_EQ(bonus[Attack], 6420 + 700 + 5800);
  EXPECT_EQ(bonus[Hp], 28890 + 10000);
  EXPECT_EQ(bonus[StarUp], 1);
  EXPECT_EQ(bonus[AttackPercent], 300);
  // Percentages are kept in thousandths and apply to the sum: 300 adds 30%, so 12920 becomes
  // 16796.
  EXPECT_EQ(bonus.total()[Attack], (6420 + 700 + 5800) * 13 / 10);
}

TEST(Advancement, EndsAtTheLastOpenLevel) {
  // The level passed is the one already reached; null means that there is nothing further to
  // reach.
  EXPECT_EQ(nextAdvance(tables, TankId{130}, 9)->id, 10);
  EXPECT_EQ(nextAdvance(tables, TankId{130}, 10), nullptr);
  EXPECT_EQ(nextAdvance(tables, TankId{2}, 0), nullptr);  // too plain a tank to advance
}

TEST(Advancement, CostsTheIronOfTheTank) {
  const AdvanceLevel& fifth = tables.of<AdvanceLevel>().at(5);
  // Checks the silver and the material that these tanks all pay at this level, cuts those two off
  // the front and returns the rest, which depends on the tank.
  const auto ironFor = [&](int tank) {
    AwardList iron = advancePrice(tables.of<AdvancePlan>().at(TankId{tank}), fifth);
    EXPECT_EQ(iron[0], (AwardEntry{6000000, AwardType::Silver}));
    EXPECT_EQ(iron[1], (AwardEntry{40000, AwardType::AdvanceMaterial}));
    iron.erase(iron.begin(), iron.begin() + 2);
    return iron;
  };
  EXPECT_THAT(ironFor(24), IsEmpty());
  EXPECT_THAT(ironFor(25), ElementsAre(AwardEntry{800, AwardType::PurpleIron}));
  EXPECT_THAT(ironFor(130), ElementsAre(AwardEntry{800, AwardType::OrangeIron}));
}

// The gain that a screen shows is what the battle then uses.
TEST(TankStrength, AddsUpWhatStrengthensATank) {
  const TankId tank{130};
  Player player;
  auto& garage = player.edit<Garage>();
  garage.tanks[tank] = {.level = 90, .advance = 9};
  garage.formation[1] = tank;
  // A copy, so raising its level leaves the garage as it is until the copy is stored below.
  OwnedTank advanced = garage.tanks[tank];
  ++advanced.advance;
  const Attributes before = attributesOf(tables, player, tank);
  // With a fourth argument the tank is counted as if it were in that state, which gives the gain
  // before anything is changed.
  const Attributes gain = attributesOf(tables, player, tank, advanced) - before;
  EXPECT_GT(gain[Hp], before[Hp] / 3);  // 60% more
  garage.tanks[tank] = advanced;
  EXPECT_EQ(formationOf(tables, player)[1]->attributes, before + gain);
  EXPECT_EQ(starOf(tables, tank, advanced), tables.of<TankModel>().at(tank).star + 1);

  auto& armoury = player.edit<Armoury>();
  armoury.pieces[PieceId{1}] = {.kind = EquipId{25}, .level = 10, .tank = tank};
  // The same gun on another tank, which must add nothing to this one.
  armoury.pieces[PieceId{2}] = {.kind = EquipId{25}, .level = 10, .tank = TankId{1}};
  // Before and gain together are the advanced tank without equipment, so what remains comes from
  // the gun alone.
  const Attributes armed = attributesOf(tables, player, tank) - before - gain;
  // A gun of 1000, at level 10 worth 2050, with the tank's 30% and the star's 10%.
  EXPECT_EQ(armed[Attack], 2870);
  EXPECT_EQ(armed[Defence], 0);
}

TEST(TankStrength, GrowsWithEachPieceOfASuit) {
  const TankId tank{1};
  Player player;
  auto& pieces = player.edit<Armoury>().pieces;
  int64_t attack[4] = {};
  for (int i = 0; i < 4; ++i) {  // a gun, a shell, armour and an engine
    pieces[PieceId{i + 1}] = {.kind = EquipId{13 + i}, .tank = tank};
    // Measured after each piece, so attack[i] is the strength with i + 1 pieces on. The tank
    // needn't be in the garage for this.
    attack[i] = equipmentOf(tables, player, tank)[Attack];
  }
  // Gun and shell give 820 together. The suit adds 50 at the second piece, 100 more at the third
  // and 150 more at the fourth, 1120 in all.
  EXPECT_THAT(attack, ElementsAre(500, 820 + 50, 820 + 50 + 100, 820 + 50 + 100 + 150));
  EXPECT_EQ(equipmentOf(tables, player, tank)[Penetration], 20);
}

// The unit depends on the type: Penetration is in whole percent, Dodge and Critical in tenths of
// one. A zero after the point is left out, so 100 reads "10%" and 125 reads "12.5%".
TEST(Attributes, ReadAsPlayersExpect) {
  EXPECT_EQ(amountText(Attack, 1200), "1200");
  EXPECT_EQ(amountText(Penetration, 15), "15%");
  EXPECT_EQ(amountText(Dodge, 100), "10%");
  EXPECT_EQ(amountText(Critical, 125), "12.5%");
}

}  // namespace
