#include "rules/Texts.h"

#include <gmock/gmock.h>

#include "rules/ColorMarkup.h"
#include "rules/Shortage.h"
#include "tests/rules/Shipped.h"

namespace {

using testing::ElementsAre;

TEST(Texts, FillPlaceholdersInOrder) {
  const Tables& tables = shippedTables();
  EXPECT_EQ(clientText(tables, 4021, {1}), "第1名");
  EXPECT_EQ(clientText(tables, 52001, {30, 500}), "\n恭喜您获得30军团贡献，500银币。");
  EXPECT_THAT(mailText(tables, 6005, {"12", "%s"}),
              testing::HasSubstr("最高排名是12名，比之前提升了%s名"));
  EXPECT_EQ(mailText(tables, 6035), "军团战报名奖励");
}

TEST(Texts, TellWhatIsMissing) {
  EXPECT_EQ(resultMessage(shippedTables(), Refusal{1705}), "正在训练中");
  EXPECT_EQ(resultMessage(shippedTables(), shortOf(AwardType::Item, 71), "将官推荐信"),
            "将官推荐信不足");
  EXPECT_EQ(resultMessage(shippedTables(), Refusal{99999}), "操作失败（99999）");
  EXPECT_EQ(mailText(shippedTables(), 99999), "");
}

using Segments = std::vector<ColorSegment>;

TEST(ColorMarkup, CutsAndColours) {
  const struct {
    const char* markup;
    Segments segments;
  } cases[] = {
      {"&恭喜#1&&%s0#10&以惊人的实力，达到军魂之路第#1&%s1#2&关！#1",
       {{"恭喜", 1}, {"张三", 10}, {"以惊人的实力，达到军魂之路第", 1}, {"60", 2}, {"关！", 1}}},
      {"首回合全体伤害减免&20%#5", {{"首回合全体伤害减免", 0}, {"20%", 5}}},
      {"军团押运！", {{"军团押运！", 0}}},
      {"&%s0#10&挑战&%s3#10", {{"张三", 10}, {"挑战", 0}, {"", 10}}},
      {"第#号", {{"第#号", 0}}},
      {"", {}},
  };
  for (const auto& [markup, segments] : cases) {
    EXPECT_EQ(parseColorMarkup(markup, {"张三", "60"}), segments) << markup;
  }
}

TEST(ColorMarkup, LeavesNamesAsTheyAre) {
  EXPECT_EQ(parseColorMarkup("&%s0#10&来了#1", {"a&b#5%s1", "x"}),
            (Segments{{"a&b#5%s1", 10}, {"来了", 1}}));
}

}  // namespace
