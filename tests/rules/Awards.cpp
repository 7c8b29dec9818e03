#include <gtest/gtest.h>

#include "rules/CrewKind.h"
#include "rules/EquipKind.h"
#include "tests/rules/Shipped.h"
#include "utils/AwardUtils.h"

namespace {

const Tables& tables = shippedTables();

TEST(Awards, ShowNameFrameAndCount) {
  using enum AwardType;
  const struct {
    AwardEntry award;
    const char* name;
    const char* frame;
    int64_t count;
  } cases[] = {
      {{6000, Silver, 1}, "银币", "item/item_bg_3", 270000},
      {{6000, Silver, 0}, "银币", "item/item_bg_3", 6000},
      {{1, AttackAlloy, 3}, "3级攻击合金", "item/item_bg_2", 1},
      {{1, HpAlloy, 10}, "10级生命合金", "item/item_bg_5", 1},
      {{2, Item, 24}, "先锋套装", "item/item_bg_3", 2},
      {{20, EquipFragment, 34}, "APCR重合金弹芯高速穿甲弹", "item/item_bg_5", 20},
      {{1, Crew, 26}, "经验乘员", "item/k4", 1},
  };
  for (const auto& [award, name, frame, count] : cases) {
    const AwardLook view = awardLook(tables, award, 45);
    EXPECT_EQ(view.name, name);
    EXPECT_EQ(view.frame, std::string("Resources/common/") + frame + ".png") << name;
    EXPECT_EQ(view.count, count) << name;
  }
  EXPECT_THROW(awardLook(tables, {1, AwardType{18}, 0}, 1), DataError);
  EXPECT_THROW(awardLook(tables, {1, HpAlloy, 11}, 1), DataError);
}

TEST(Equipment, StandsInRunsOfFourParts) {
  for (const EquipKind& equip : tables.of<EquipKind>()) {
    const int part = (static_cast<int>(equip.id) - 1) % 4;
    EXPECT_EQ(static_cast<int>(equip.part), part + 1) << equip.name;
    if (equip.suit == SuitId{}) continue;
    EXPECT_EQ(tables.of<EquipSuit>().at(equip.suit).pieces[part], equip.id) << equip.name;
  }
  const auto& best = tables.of<EquipSuit>().at(SuitId{8}).bonuses;
  EXPECT_EQ(best[1].size(), 2u);
  EXPECT_EQ(best[2].size(), 6u);
  EXPECT_EQ(tables.of<EquipSuit>().at(SuitId{7}).bonuses[2].back().type, AttributeType::Hit);
}

TEST(Crew, RiseWithTheExperienceGathered) {
  const auto level = [](int crew, int64_t exp) {
    return crewLevel(tables, tables.of<CrewKind>().at(CrewId{crew}), exp).id;
  };
  EXPECT_EQ(level(21, 0), 1);
  EXPECT_EQ(level(21, 10399), 12);
  EXPECT_EQ(level(21, 10400), 13);
  EXPECT_EQ(level(21, 5120 + 5000), 12);
  EXPECT_EQ(level(30, 83200), 13) << "a general of quality 3";
  EXPECT_EQ(level(21, int64_t{1} << 40), 100);
}

}  // namespace
