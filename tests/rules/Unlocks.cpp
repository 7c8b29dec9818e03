/*
 * Checks at which level features open, how they are announced and which screen belongs to them,
 * all against the shipped tables. The game's help and the red dots, which come from the same
 * tables, are checked at the end. The expected names, levels and counts are therefore the game's
 * data and must follow when it changes.
 */
#include "rules/Unlocks.h"

#include <gmock/gmock.h>

#include "rules/Help.h"
#include "rules/RedDotType.h"
#include "tests/rules/Shipped.h"

namespace {

using testing::ElementsAre;

std::vector<std::string> names(const std::vector<const Unlock*>& unlocks) {
  std::vector<std::string> names;
  for (const Unlock* unlock : unlocks) names.push_back(unlock->feature);
  return names;
}

TEST(Unlocks, ApproachThenOpen) {
  const Unlock& resolve = unlockOf(shippedTables(), "resolve");
  std::vector<int> stages;
  for (int level = 23; level <= 26; ++level) stages.push_back(resolve.approach(level));
  // Levels 23 to 26. Stage 2 is reached at 25, one level before the feature opens, so only isOpen
  // tells 25 from 26.
  EXPECT_THAT(stages, ElementsAre(0, 1, 2, 2));
  EXPECT_FALSE(resolve.isOpen(25));
  EXPECT_TRUE(resolve.isOpen(26));
  EXPECT_EQ(unlocksToCome(shippedTables(), 25).front(), &resolve);
  EXPECT_EQ(unlocksToCome(shippedTables(), 26).front()->feature, "legion");
  for (const Unlock& unlock : shippedTables().of<Unlock>()) {
    // A feature without a rank is left out of the announcements, which is acceptable only for what
    // is open from level 1.
    EXPECT_TRUE(unlock.rank || unlock.level == 1) << unlock.name << " opens unannounced";
  }
}

TEST(Unlocks, AnnounceEveryFeatureOfARise) {
  EXPECT_THAT(names(unlockedBetween(shippedTables(), 27, 28)),
              ElementsAre("legion", "legion_escort"));
  // A rise may pass many levels at once, and the list must hold what opened on the way, not just
  // at the last level.
  EXPECT_THAT(
      names(unlockedBetween(shippedTables(), 43, 60)),
      ElementsAre("alloy", "gold_bunker", "warfarejigsaws", "soul", "soul_road", "achievement"));
  EXPECT_THAT(unlockedBetween(shippedTables(), 0, 1), testing::IsEmpty()) << "sign has no rank";
  EXPECT_TRUE(isOpen(shippedTables(), "sign", 1));
  // A mistyped name throws, as an answer of false would look like a feature that is still closed.
  EXPECT_THROW(isOpen(shippedTables(), "sing", 1), DataError);
}

TEST(Unlocks, KnowWhatOpensAScreen) {
  EXPECT_EQ(unlockOf(shippedTables(), ModuleType::Arena)->feature, "arena");
  EXPECT_EQ(unlockOf(shippedTables(), ModuleType::GoldBunker)->feature, "gold_bunker");
  // Null means that no unlock guards the screen, so a caller has to check before reading.
  EXPECT_EQ(unlockOf(shippedTables(), ModuleType::Garage), nullptr);
  for (const Unlock& unlock : shippedTables().of<Unlock>()) {
    // Also shows that no two unlocks share a view, since the search would then return the same row
    // for both.
    EXPECT_EQ(unlockOf(shippedTables(), unlock.view), &unlock) << unlock.feature;
  }
}

TEST(Help, GroupsAnswersByQuestion) {
  const auto help = gameHelp(shippedTables());
  // ASSERT stops the test here, before help[0] to help[2] are read from a list that is too short.
  ASSERT_EQ(help.size(), 3u);
  EXPECT_EQ(help[0].title, "常见问题");
  const auto& levels = help[0].questions[2];
  EXPECT_EQ(levels.title, "新玩法的开启等级是多少？");
  ASSERT_EQ(levels.answers.size(), 5u);
  EXPECT_EQ(levels.answers[0].text, "16级开启军神榜");
  EXPECT_EQ(help[1].questions.back().answers.size(), 2u);
}

TEST(RedDots, LieOnTheirNode) {
  const auto& dots = shippedTables().of<RedDotType>();
  EXPECT_EQ(dots.size(), 51u);
  // The keys of this table are texts, unlike the numbers of others.
  EXPECT_EQ(dots.at("torch_day_7").place.x, 306);
}

}  // namespace
