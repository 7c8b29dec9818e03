/*
 * Checks the shipped campaign tables: the links between stages, the enemy units, the story letters
 * and the rewards. The tests share one set of tables, which is loaded once per process and only
 * read here, so they can run in any order. Walks through whole tables prove rules by counting,
 * while chosen stages are compared with numbers written down here. A change to the data files can
 * therefore fail these tests while the code is as before.
 */
#include <gmock/gmock.h>

#include "rules/TankModel.h"
#include "rules/battle/Skill.h"
#include "rules/battle/Talent.h"
#include "rules/campaign/Chapter.h"
#include "rules/campaign/Checkpoint.h"
#include "rules/campaign/Scene.h"
#include "tests/rules/Shipped.h"

namespace {

using testing::ElementsAre;

class Campaign : public testing::Test {
 protected:
  const Checkpoint& stage(int id) { return tables_.of<Checkpoint>().at(CheckpointId{id}); }

  const Tables& tables_ = shippedTables();
};

TEST_F(Campaign, LeadsFromStageToStageThroughAllScenes) {
  int id = 0;
  int lastLevel = 0;
  const Checkpoint* next = &stage(1);
  for (const Chapter& chapter : tables_.of<Chapter>()) {
    for (const Scene& scene : scenesOf(tables_, chapter.id)) {
      EXPECT_EQ(scene.chapter, chapter.id);
      EXPECT_EQ(scene.name, tables_.of<Scene>().at(scene.id).name);
      int position = 0;
      for (const Checkpoint& own : checkpointsOf(tables_, scene.id)) {
        ASSERT_NE(next, nullptr);
        // Two walks run side by side: `own` follows chapters, scenes and positions, while `next`
        // follows the links from stage 1. The number is raised here, before the lines below use
        // it, so stages must be numbered 1, 2, 3 and so on without a gap.
        EXPECT_EQ(static_cast<int>(next->id), ++id);
        EXPECT_EQ(own.id, next->id);
        EXPECT_EQ(own.scene, scene.id);
        EXPECT_EQ(own.position, ++position);
        // Compares addresses, so both calls of checkpointsOf must give the same rows and not
        // copies of them.
        EXPECT_EQ(own.isFinal, &own == &checkpointsOf(tables_, scene.id).rows().back());
        // The level stays or rises by one from stage to stage, also across scenes and chapters;
        // stage 12 alone is exempt.
        EXPECT_TRUE(own.level == lastLevel || own.level == lastLevel + 1 || id == 12) << id;
        lastLevel = own.level;
        next = tables_.of<Checkpoint>().find(next->next);
      }
    }
  }
  EXPECT_EQ(id, 964);
  EXPECT_EQ(next, nullptr);
}

TEST_F(Campaign, FieldsTheUnitsThatItsStagesName) {
  const auto& monsters = tables_.of<Monster>();
  size_t units = 0;
  for (const Checkpoint& checkpoint : tables_.of<Checkpoint>()) {
    for (int slot = 1; slot <= 6; ++slot) {
      const UnitId unit = checkpoint.enemies[slot - 1];
      if (unit == UnitId{}) continue;
      ++units;
      // Each stage has six ids set aside, also for slots that stay empty: stage 11, slot 2 gives
      // 10 * 6 + 2 = 62, while 61 and 64 are left out there.
      EXPECT_EQ(static_cast<int>(unit), (static_cast<int>(checkpoint.id) - 1) * 6 + slot);
      const Fighter& fighter = monsters.at(unit).fighter;
      EXPECT_NE(fighter.commonSkill, fighter.compatSkill) << static_cast<int>(unit);
    }
  }
  // By the formula above no two slots share an id, so equal counts leave no monster without a
  // stage.
  EXPECT_EQ(units, monsters.size());
  EXPECT_THAT(stage(11).enemies,
              ElementsAre(UnitId{}, UnitId{62}, UnitId{63}, UnitId{}, UnitId{65}, UnitId{66}));
  EXPECT_EQ(monsters.at(UnitId{271}).name, "“奇袭”钢甲3营");
  EXPECT_EQ(monsters.at(UnitId{271}).fighter.attributes[AttributeType::Hp], 4500);
  EXPECT_EQ(monsters.at(UnitId{2147}).fighter.attributes[AttributeType::Hp], 100640);
}

TEST_F(Campaign, TellsItsStoryInLetters) {
  EXPECT_EQ(stage(1).signature, "林远");
  for (const int whole : {3, 9}) EXPECT_EQ(stage(whole).signature, "");

  // Letters that end in a blank line, so that the signature stands apart.
  for (const int id : {2, 6, 12, 334, 345, 395, 416, 449, 459, 472, 503}) {
    const std::string& story = stage(id).story;
    EXPECT_TRUE(story.empty() || story.ends_with('\n')) << id;
  }
  const std::string& morse = stage(12).story;
  EXPECT_EQ(morse.size(), 394u);
  // Only the last of the 394 characters may be something other than a dot, a dash or a space; the
  // loop above wants a line break there.
  EXPECT_EQ(morse.find_first_not_of(".- "), morse.size() - 1);
}

TEST_F(Campaign, RewardsByPlaceAndException) {
  struct Case {
    int stage;
    int64_t exp, firstExp, silver;
    AwardEntry first;
    std::optional<std::pair<AwardEntry, int>> drop;
  };
  const AwardEntry blueBox{1, AwardType::Item, 8}, purpleBox{1, AwardType::Item, 9};
  const auto silver = [](int64_t num) { return AwardEntry{num, AwardType::Silver}; };
  const auto reputation = [](int64_t num) { return AwardEntry{num, AwardType::Reputation}; };
  // First awards can't be derived from the silver: 500 goes with 5000 at stage 1, but 60000 with
  // 550000 at stage 244.
  const Case cases[] = {
      {1, 10, 650, 500, silver(5000), {{{1, AwardType::Equip, 2}, 1000}}},
      {3, 10, 1200, 500, silver(5000), {}},
      {5, 10, 1400, 1000, silver(10000), {{blueBox, 1000}}},
      {13, 10, 2800, 900, silver(9000), {{{1, AwardType::TankExpCard}, 1000}}},
      {81, 81, 8050, 4000, silver(40000), {{{2, AwardType::TankExpCard}, 1000}}},
      {244, 200, 20000, 60000, silver(550000), {{purpleBox, 300}}},
      {301, 135, 13500, 10000, silver(100000), {{blueBox, 500}}},
      {334, 230, 23000, 10000, silver(1000000), {{purpleBox, 300}}},
      {350, 185, 18500, 10000, silver(100000), {}},
      {544, 700, 70000, 100000, silver(1000000), {}},
      {664, 1150, 115000, 100000, reputation(500), {}},
      {949, 3500, 350000, 100000, reputation(2400), {}},
  };
  for (const Case& expected : cases) {
    SCOPED_TRACE(expected.stage);
    const Checkpoint& checkpoint = stage(expected.stage);
    EXPECT_EQ(checkpoint.exp, expected.exp);
    EXPECT_EQ(checkpoint.firstExp, expected.firstExp);
    EXPECT_THAT(checkpoint.award, ElementsAre(silver(expected.silver)));
    EXPECT_THAT(checkpoint.firstAward, ElementsAre(expected.first));
    // Stops the test if just one side has a drop, since the lines below dereference both.
    ASSERT_EQ(checkpoint.drop.has_value(), expected.drop.has_value());
    if (!expected.drop) continue;
    EXPECT_THAT(checkpoint.drop->award, ElementsAre(expected.drop->first));
    EXPECT_EQ(checkpoint.drop->chance, expected.drop->second);
  }
}

}  // namespace
