#include "server/GiftCode.h"

#include <fstream>

#include "TestServer.h"
#include "rules/Account.h"
#include "rules/GiftCode.h"
#include "rules/Holdings.h"
#include "server/storage/Storage.h"

namespace {

TEST(GiftCodes, AreRedeemedOnceByAnAccountAndAsOftenAsTheyAllow) {
  TestServer test;
  const Within folder(test.folder);  // where PostgreSQL's servers look for the file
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

TEST(GiftCodes, ThatTheTablesContradictKeepTheServerFromStarting) {
  for (const auto& [award, fault] : std::initializer_list<std::pair<const char*, const char*>>{
           {"14:1:99999", "props has no row 99999"},
           {"11:1", "no row 0"},
           {"25:1:4000", "no row 4000"},
           {"15:1:77", "no row 1_77"},
           {"99:1", "no award is of the kind 99"},
           {"1:9223372036854775808", "is no award"},
           {"1:9223372036854775807", "is an impossible amount"},
           {"1:0", "is an impossible amount"},
           {"11:5000:18", "is an impossible amount"},
           {"1:100x", "is no award"},
           {"1:100:", "is no award"},
           {"4294967297:100", "is no award"}}) {
    TestServer test;
    const Within folder(test.folder);
    std::ofstream(test.folder / "gift_codes.txt")
        << "GOOD1 5 - 1:100\n\nBAD1 5 - 1:100 " << award << '\n';
    try {
      test.restart();
      FAIL() << award;
    } catch (const std::runtime_error& error) {
      EXPECT_NE(std::string(error.what()).find("line 3: "), std::string::npos) << error.what();
      EXPECT_NE(std::string(error.what()).find(fault), std::string::npos) << error.what();
    }
  }
}

// Also if the storage holds such a code already.
TEST(GiftCodes, GiveNothingThatScreensCouldNotShow) {
  TestServer test;
  test.server->storage().write("INSERT INTO gift_code VALUES (?, ?, 9, 0)",
                               {"BROKEN", R"([{"num":1,"type":14,"id":99999}])"});
  test.server->storage().commit();
  TestClient client(test);
  client.play();
  EXPECT_EQ(TestClient::code(client.request("gift_code.redeem", R"("code":"BROKEN")")),
            codeOf(serverFault));
  EXPECT_FALSE(client.player.get<Depot>().items.contains(ItemId{99999}));
}

}  // namespace
