/*
 * Checks what technologies and armaments add to tanks, and plays long series of random armings. An
 * arming goes in two steps: arm draws a change from a level and the present values, and
 * replaceArmament then applies the change held in the state. The Random objects have fixed seeds,
 * so each run of a test draws the same numbers.
 */
#include "rules/garage/Technology.h"

#include <gmock/gmock.h>

#include "rules/Holdings.h"
#include "rules/Random.h"
#include "rules/garage/Armament.h"
#include "rules/garage/TankStrength.h"
#include "tests/rules/Shipped.h"

namespace {

using enum AttributeType;

const Tables& tables = shippedTables();

TEST(Technology, StrengthensAllTanksTheArmamentOnlyItsPlace) {
  Player player;
  auto& garage = player.edit<Garage>();
  garage.tanks[TankId{18}] = garage.tanks[TankId{19}] = {};
  garage.formation = {TankId{18}, TankId{19}};
  // Reckons anew at each call, so it sees the edits made in between.
  const auto attack = [&](int tank) { return attributesOf(tables, player, TankId{tank})[Attack]; };
  const int64_t first = attack(18), second = attack(19);

  player.edit<Laboratory>().technologies[TechnologyId{1}].level = 10;
  EXPECT_EQ(attack(18), first + 24);
  EXPECT_EQ(attack(19), second + 24);
  player.edit<Armaments>().kinds[0].values = {100, 50, 800};
  // Slots count from one: slot 2 is tank 19, the second of the formation. It gains 24 from the
  // technology and 100 from the first armament value; tank 18 keeps only the 24.
  player.edit<Armaments>().slot = 2;
  EXPECT_EQ(attack(18), first + 24);
  EXPECT_EQ(attack(19), second + 124);
}

TEST(Armament, NeverFallsBelowNothingNorPassesItsCapForLong) {
  Random random(3);
  for (const auto kind : {ArmamentKind::Force, ArmamentKind::Precision}) {
    ArmamentState state;
    int armings = 0, over = 0;
    const int last = kind == ArmamentKind::Force ? 3 : 10;
    while (state.level < last) {
      // Stays the level that the arming was done at, even if replaceArmament raises state.level,
      // so the values below are held against the right caps.
      const ArmamentLevel& level = levelOf(tables, kind, state.level);
      // Takes turns between single armings and ten at once, as both must keep the bounds.
      state.change = arm(level, state.values, armings % 2 ? 10 : 1, random).change;
      replaceArmament(tables, kind, state);
      for (size_t i = 0; i < 3; ++i) {
        ASSERT_GE(state.values[i], 0);
        over += state.values[i] > level.cap[i];
      }
      // Ends the test if the level stops rising, where the loop would otherwise run forever.
      ASSERT_LT(++armings, 5000);
    }
    EXPECT_LT(over, armings / 4);
  }
}

TEST(Armament, SeveralArmingsKeepOnlyTheRises) {
  const ArmamentLevel& level = levelOf(tables, ArmamentKind::Force, 19);  // mostly falls
  const ArmedValues values = {100000, 50000, 800000};
  Random random(1);
  int rises = 0;
  for (int i = 0; i < 100; ++i) {
    // The values are never replaced, so all hundred rounds start from the same point and differ
    // only in their draws.
    const ArmedValues change = arm(level, values, 10, random).change;
    rises += change[0] > 0 && change[1] > 0 && change[2] > 0;
  }
  EXPECT_GT(rises, 90);
}

TEST(Armament, StopsAtItsCaps) {
  const ArmamentLevel& level = levelOf(tables, ArmamentKind::Force, 1);
  ArmedValues values = level.cap;
  // One below each cap, so the smallest rise of a value already fills it.
  for (int64_t& value : values) --value;
  Random random(1);
  const Arming arming = arm(level, values, 10, random);
  // Ten were asked for, but the armings stop once the caps are reached; count tells how many were
  // made.
  EXPECT_LT(arming.count, 10);
  for (size_t i = 0; i < values.size(); ++i) EXPECT_GT(arming.change[i], 0);
}

}  // namespace
