#include <gmock/gmock.h>

#include "rules/Advancement.h"
#include "rules/Skill.h"
#include "rules/Talent.h"
#include "rules/TankModel.h"
#include "tests/rules/Shipped.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using enum AttributeType;

const Tables& tables = shippedTables();

TEST(Tanks, NameOnlyWhatExists) {
  EXPECT_EQ(tables.of<TankModel>().size(), 132u);
  for (const auto& tank : tables.of<TankModel>()) {
    EXPECT_NO_THROW(tables.of<Skill>().at(tank.commonSkill)) << tank.name;
    EXPECT_NO_THROW(tables.of<Skill>().at(tank.compatSkill)) << tank.name;
    EXPECT_NO_THROW(tables.of<Talent>().at(tank.talent)) << tank.name;
  }
  for (const auto& plan : tables.of<AdvancePlan>()) {
    for (int level = 1; level <= plan.maxLevel; ++level) {
      const AdvanceSpecial* special = advanceSpecial(tables, plan.id, level);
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
  EXPECT_EQ(bonus.total()[Attack], (6420 + 700 + 5800) * 13 / 10);
}

TEST(Advancement, EndsAtTheLastOpenLevel) {
  EXPECT_EQ(nextAdvance(tables, TankId{130}, 9)->id, 10);
  EXPECT_EQ(nextAdvance(tables, TankId{130}, 10), nullptr);
  EXPECT_EQ(nextAdvance(tables, TankId{2}, 0), nullptr);  // too plain a tank to advance
}

TEST(Advancement, CostsTheIronOfTheTank) {
  const AdvanceLevel& fifth = tables.of<AdvanceLevel>().at(5);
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

TEST(Attributes, ReadAsPlayersExpect) {
  EXPECT_EQ(amountText(Attack, 1200), "1200");
  EXPECT_EQ(amountText(Penetration, 15), "15%");
  EXPECT_EQ(amountText(Dodge, 100), "10%");
  EXPECT_EQ(amountText(Critical, 125), "12.5%");
}

}  // namespace
