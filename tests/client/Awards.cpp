#include <gtest/gtest.h>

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

}  // namespace
