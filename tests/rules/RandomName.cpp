/*
 * Draws 5000 names from a fixed seed, with 0 and 1 in turn, and expects whyNotRoleName to refuse
 * none.
 */
#include "rules/RandomName.h"

#include <gtest/gtest.h>

#include "Shipped.h"
#include "rules/Account.h"

namespace {

TEST(RandomName, MayAlwaysBeTaken) {
  const auto& names = shippedTables().of<RandomName>();
  Random random(1);
  for (int i = 0; i < 5000; ++i) {
    const std::string name = drawName(names, i % 2, random);
    EXPECT_FALSE(whyNotRoleName(name)) << name;
  }
}

}  // namespace
