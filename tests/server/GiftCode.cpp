#include "server/GiftCode.h"

#include <fstream>

#include "TestServer.h"
#include "rules/Account.h"
#include "rules/GiftCode.h"

namespace {

TEST(GiftCodes, AreRedeemedOnceByAnAccountAndAsOftenAsTheyAllow) {
  TestServer test;
  std::ofstream(test.folder / "gift_codes.txt") << "# a comment\n"
                                                   "TANK2024 2 - 1:100 3:5000\n"
                                                   "OLD1 9 2020-02-29 1:100\n";
  test.restart();
  const auto redeem = [](TestClient& client, const std::string& code) {
    return TestClient::code(client.request("gift_code.redeem", "\"code\":\"" + code + '"'));
  };
  {
    TestClient first(test, std::string(32, 'a'));
    first.play("甲甲");
    EXPECT_EQ(redeem(first, "tank2024"), 0);
    EXPECT_EQ(redeem(first, "TANK2024"), codeOf(codeRedeemed));
    EXPECT_EQ(redeem(first, "OLD1"), codeOf(codeOver));
  }
  test.restart();  // reads the file again
  TestClient second(test, std::string(32, 'b')), third(test, std::string(32, 'c'));
  second.play("乙乙");
  third.play("丙丙");
  EXPECT_EQ(redeem(second, "TANK2024"), 0);
  EXPECT_EQ(redeem(third, "TANK2024"), codeOf(codeUsedUp));
  for (int i = 0; i < 8; ++i)
    EXPECT_EQ(redeem(third, "GUESS" + std::to_string(i)), codeOf(unknownCode));
  EXPECT_EQ(redeem(third, "TANK2024"), codeOf(tooManyTries));
}

}  // namespace
