/*
 * Checks the numbering of the equipment, the size of some suit bonuses and the levels that crew
 * reach with their experience, all against the shipped tables.
 */
#include <gtest/gtest.h>

#include "rules/EquipKind.h"
#include "rules/garage/CrewKind.h"
#include "tests/rules/Shipped.h"

namespace {

const Tables& tables = shippedTables();

TEST(Equipment, StandsInRunsOfFourParts) {
  for (const EquipKind& equip : tables.of<EquipKind>()) {
    // Ids start at 1 and parts repeat after four: id 7 gives (7 - 1) % 4 = 2, which is part 3 and
    // the third piece of a suit.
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
  // With eight times the experience, 8 * 10400 = 83200, crew 30 stands at the same level as crew
  // 21.
  EXPECT_EQ(level(30, 83200), 13) << "a general of quality 3";
  EXPECT_EQ(level(21, int64_t{1} << 40), 100);
}

}  // namespace
