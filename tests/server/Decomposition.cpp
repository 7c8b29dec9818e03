#include "rules/garage/Decomposition.h"

#include <gmock/gmock.h>

#include "TestServer.h"
#include "rules/garage/Advancement.h"
#include "rules/garage/Equipment.h"
#include "server/Request.h"

namespace {

// Six tanks in the formation, one of them twice over; a seventh with a gun; a spare gun of
// level 10 with an alloy.
const Feature setUp{{"test.scrap", [](Request& request) -> Outcome {
                       request.player().edit<Commander>().level = 26;
                       for (const int tank : {18, 19, 13, 8, 9, 16, 25}) {
                         request.grant({{tank == 18 ? 3 : 1, AwardType::Tank, tank}});
                       }
                       request.grant({{1, AwardType::Equip, 1}, {1, AwardType::Equip, 25}});
                       auto& pieces = request.player().edit<Armoury>().pieces;
                       pieces.at(PieceId{1}).tank = TankId{25};
                       pieces.at(PieceId{2}).level = 10;
                       pieces.at(PieceId{2}).alloys[0] = 3;
                       request.player().edit<Garage>().tanks.at(TankId{25}).advance = 1;
                       return done;
                     }}};

TEST(Decomposition, TakesOnlyWhatIsFreeAndGivesItsWorth) {
  TestServer test;
  TestClient client(test);
  client.play();
  client.request("test.scrap");
  const auto code = [&](const std::string& spares, const std::string& tanks,
                        const std::string& equipment) {
    return TestClient::code(
        client.request("decompose.run", R"("scrap":{"spares":{)" + spares + R"(},"tanks":[)" +
                                            tanks + R"(],"equipment":[)" + equipment + "]}"));
  };
  EXPECT_EQ(code("", "", ""), codeOf(nothingChosen));
  EXPECT_EQ(code("", "19", ""), codeOf(stillInUse));
  EXPECT_EQ(code("", "", "1"), codeOf(stillInUse));
  EXPECT_EQ(code(R"("18":3)", "", ""), codeOf(tankNotOwned));
  EXPECT_EQ(code(R"("18":-1)", "", "2"), codeOf(tankNotOwned));
  EXPECT_EQ(code("", "99", ""), codeOf(tankNotOwned));

  const Json answer = client.request("decompose.run",
                                     R"("scrap":{"spares":{"18":2},"tanks":[25],"equipment":[2]})");
  EXPECT_EQ(TestClient::code(answer), 0);
  int64_t silver = 0;
  for (int level = 1; level <= 10; ++level)
    silver += shippedTables().of<EquipLevel>().at(level).base;
  EXPECT_EQ(answer["changes"]["commander"]["resources"]["3"].integer(),
            5000 + silver * 7 / 10 + shippedTables().of<AdvanceLevel>().at(1).silver);
  EXPECT_EQ(answer["changes"]["armoury"]["alloys"]["15"]["3"].integer(), 1);
  EXPECT_EQ(answer["changes"]["armoury"]["pieces"]["1"]["tank"].integer(), 0) << "back in store";
  EXPECT_EQ(code("", "", "2"), codeOf(pieceNotOwned));
}

}  // namespace
