#include "server/ComputerCommanders.h"

#include <gtest/gtest.h>

#include "TestServer.h"

namespace {

const Feature company{{"test.company", [](Request& request) {
                         const auto all = computerCommanders(request);
                         std::vector<int> levels, near;
                         for (const PlayerId id : all) {
                           levels.push_back(request.player(id).get<Commander>().level);
                         }
                         for (const PlayerId id : computersNear(request, 20, 5)) {
                           near.push_back(request.player(id).get<Commander>().level);
                         }
                         request.answer("levels", levels);
                         request.answer("near", near);
                         request.answer("people", request.drawPlayers(30).size());
                         return Outcome{};
                       }}};

class ComputerCommanders : public testing::Test {
 protected:
  std::vector<int> levels(const char* which = "levels") {
    std::vector<int> levels;
    Fields::read(client.request("test.company")[which], levels);
    return levels;
  }
  TestServer test;
  TestClient client{test};
};

TEST_F(ComputerCommanders, FillTheDistrictAndGrowOnlyInCompany) {
  client.play();
  const auto first = levels();
  ASSERT_EQ(first.size(), 200u);
  EXPECT_GT(first.front(), 55);
  EXPECT_LT(first.back(), 10);
  EXPECT_TRUE(std::is_sorted(first.rbegin(), first.rend()));
  for (const int level : levels("near")) EXPECT_NEAR(level, 20, 5);
  EXPECT_EQ(client.request("test.company")["people"].integer(), 1);

  test.now += days(20);
  const auto later = levels();
  ASSERT_EQ(later.size(), 200u);
  EXPECT_LE(later.front(), first.front() + 2);  // one day, not twenty
}

}  // namespace
