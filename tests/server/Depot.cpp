#include "TestServer.h"
#include "rules/Items.h"
#include "rules/Shortage.h"

namespace {

TEST(Depot, ABoxOfChoiceGivesWhatWasChosenAndNothingWithoutAChoice) {
  TestServer test;
  TestClient client(test);
  client.play();
  client.request("test.gift", R"("num":3,"type":14,"what":31)");
  for (const char* wrong : {"", R"(,"choice":3)", R"(,"choice":-1)"}) {
    const Json answer = client.request("item.use", std::string(R"("item":31,"count":2)") + wrong);
    EXPECT_EQ(TestClient::code(answer), codeOf(noAwardChosen)) << wrong;
  }
  const Json answer = client.request("item.use", R"("item":31,"count":2,"choice":1)");
  EXPECT_EQ(answer["awards"].dump(), R"([{"id":7,"num":2,"type":16}])");
  // The refused ones have cost nothing.
  EXPECT_EQ(TestClient::code(client.request("item.use", R"("item":31,"choice":0)")), 0);
  EXPECT_EQ(TestClient::code(client.request("item.use", R"("item":31,"choice":0)")),
            codeOf(shortOf(AwardType::Item, 31)));
}

TEST(Depot, FragmentsArePutTogetherOneOrMany) {
  TestServer test;
  TestClient client(test);
  client.play();
  client.request("test.gift", R"("num":11,"type":13,"what":25)");  // four make a piece
  const auto merge = [&](const char* count) {
    return TestClient::code(
        client.request("equip.merge", std::string(R"("equip":25,"count":)") + count));
  };
  EXPECT_EQ(merge("3"), codeOf(shortOf(AwardType::EquipFragment, 25)));
  EXPECT_EQ(merge("0"), codeOf(tooManyAtOnce));
  EXPECT_EQ(merge("4611686018427387905"), codeOf(tooManyAtOnce));
  EXPECT_EQ(merge("2"), 0);
  EXPECT_EQ(merge("1"), codeOf(shortOf(AwardType::EquipFragment, 25)));
}

}  // namespace
