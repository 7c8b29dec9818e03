#include "rules/garage/Equipment.h"

#include <gmock/gmock.h>

#include "TestServer.h"
#include "rules/Shortage.h"
#include "rules/Unlocks.h"
#include "server/Request.h"

namespace {

// Two tanks in the formation, and in this order: a plain gun, a shell and a gun of one suit, a
// better gun without one.
const Feature setUp{
    {"test.armoury", [](Request& request) -> Outcome {
       request.grant({{1, AwardType::Tank, 18}, {1, AwardType::Tank, 19}});
       for (const int kind : {1, 14, 13, 17}) request.grant({{1, AwardType::Equip, kind}});
       request.grant({{3, AwardType::EquipFragment, 9}, {100'000, AwardType::Silver, 0}});
       return done;
     }}};

const Feature alloys{{"test.alloys", [](Request& request) -> Outcome {
                        request.player().edit<Commander>().level = 50;
                        request.grant({{8, AwardType::DefenceAlloy, 1}});
                        return done;
                      }}};

struct Equipment : testing::Test {
  TestServer test;
  TestClient client{test};
  void SetUp() override {
    client.play();
    client.request("test.armoury");
  }
  int64_t wearer(const Json& answer, int piece) {
    return answer["changes"]["armoury"]["pieces"][std::to_string(piece)]["tank"].integer();
  }
};

TEST_F(Equipment, TanksSwapWhatOneTakesFromTheOther) {
  client.request("equip.mount", R"("piece":1,"tank":18)");
  client.request("equip.mount", R"("piece":3,"tank":19)");
  const Json swapped = client.request("equip.mount", R"("piece":3,"tank":18)");
  EXPECT_EQ(wearer(swapped, 3), 18);
  EXPECT_EQ(wearer(swapped, 1), 19);

  EXPECT_EQ(TestClient::code(client.request("equip.mount", R"("piece":9,"tank":18)")),
            codeOf(pieceNotOwned));
  EXPECT_EQ(TestClient::code(client.request("equip.mount", R"("piece":1,"tank":20)")),
            codeOf(tankNotOwned));
}

TEST_F(Equipment, TheBestIsNotTakenFromTheFormation) {
  const Json first = client.request("equip.mount_best", R"("tank":18)");
  EXPECT_EQ(wearer(first, 4), 18);
  EXPECT_EQ(wearer(first, 2), 18);
  const Json second = client.request("equip.mount_best", R"("tank":19)");
  EXPECT_EQ(wearer(second, 3), 19);
  EXPECT_FALSE(second["changes"]["armoury"]["pieces"]["4"].exists()) << "the other one keeps it";
}

// A better gun waits for its levels, yet not if alloys make up for it.
TEST_F(Equipment, APromisingPieceWouldDoMoreAtTheSameLevel) {
  Player player;
  player.edit<Garage>().formation = {TankId{18}};
  auto& pieces = player.edit<Armoury>().pieces;
  pieces[PieceId{1}] = {.kind = EquipId{17}, .level = 89, .tank = TankId{18}};
  pieces[PieceId{2}] = {.kind = EquipId{21}, .level = 10, .tank = TankId{19}};
  const auto promising = [&] { return promisingPiece(shippedTables(), player, TankId{18}); };
  EXPECT_EQ(promising(), PieceId{2});
  pieces[PieceId{1}].alloys = {4, 4, 4};
  EXPECT_EQ(promising(), PieceId{});
}

// Level 46 on a plain gun doesn't make a better one scrap.
TEST_F(Equipment, IsWantedIfATankOfTheFormationCouldUseIt) {
  Player player;
  player.edit<Garage>().formation = {TankId{18}};
  auto& pieces = player.edit<Armoury>().pieces;
  pieces[PieceId{1}] = {.kind = EquipId{17}, .level = 46, .tank = TankId{18}};
  pieces[PieceId{2}] = {.kind = EquipId{21}};
  pieces[PieceId{3}] = {.kind = EquipId{21}};
  pieces[PieceId{4}] = {.kind = EquipId{17}};
  const auto wanted = [&](int id) { return isWanted(shippedTables(), player, PieceId{id}); };
  EXPECT_TRUE(wanted(2) && wanted(3));
  EXPECT_FALSE(wanted(4)) << "the same as the one carried";
  pieces[PieceId{1}].tank = TankId{};
  EXPECT_TRUE(wanted(4)) << "no gun at all";
  player.edit<Garage>().formation = {};
  EXPECT_FALSE(wanted(2));
}

TEST_F(Equipment, IsStrengthenedForSilverUpToTheCommandersCap) {
  const auto silver = [&](const Json& answer) {
    return answer["changes"]["commander"]["resources"]["3"].integer();
  };
  const Json once = client.request("equip.strengthen", R"("piece":1)");
  const Json twice = client.request("equip.strengthen", R"("piece":2)");
  EXPECT_EQ(silver(once) - silver(twice), 62);
  Json last = once;
  int64_t level = 0;
  for (int i = 0; i < equipLevelCap(1) && TestClient::code(last) == 0; ++i) {
    last = client.request("equip.strengthen", R"("piece":1)");
    if (TestClient::code(last) == 0) {
      level = last["changes"]["armoury"]["pieces"]["1"]["level"].integer();
    }
  }
  EXPECT_EQ(TestClient::code(last), codeOf(strengthenedToTheCap));
  EXPECT_EQ(level, equipLevelCap(1));
}

TEST_F(Equipment, FragmentsMakeOnePiece) {
  EXPECT_EQ(client.request("equip.merge", R"("equip":9)")["awards"].dump(),
            R"([{"id":9,"num":1,"type":12}])");
  EXPECT_EQ(TestClient::code(client.request("equip.merge", R"("equip":9)")),
            codeOf(shortOf(AwardType::EquipFragment, 9)));
  EXPECT_EQ(TestClient::code(client.request("equip.merge", R"("equip":999)")),
            codeOf(pieceNotOwned));
}

TEST_F(Equipment, CarriesAlloysThatRiseByTakingInOthers) {
  const std::string slot = R"("piece":1,"slot":1,"level":)";
  EXPECT_EQ(TestClient::code(client.request("alloy.mount", slot + "1")), codeOf(featureClosed));
  client.request("test.alloys");
  EXPECT_EQ(TestClient::code(client.request("alloy.mount", slot + "1")), 0);
  EXPECT_EQ(TestClient::code(client.request("alloy.raise_mounted", slot + "0")), 0);  // takes 3
  EXPECT_EQ(TestClient::code(client.request("alloy.raise", R"("kind":16,"level":1)")),
            0);  // takes 4
  EXPECT_EQ(TestClient::code(client.request("alloy.raise", R"("kind":16,"level":1)")),
            codeOf(shortOf(AwardType::DefenceAlloy, 1)));
  const Json out = client.request("alloy.mount", slot + "0");
  EXPECT_EQ(out["changes"]["armoury"]["alloys"]["16"]["2"].integer(), 2);

  const std::pair<const char*, int> cases[] = {
      {R"("piece":1,"slot":3,"level":1)", codeOf(pieceNotOwned)},
      {R"("piece":1,"slot":1,"level":-1)", codeOf(shortOf(AwardType::DefenceAlloy))},
      {R"("piece":1,"slot":1,"level":9)", codeOf(shortOf(AwardType::DefenceAlloy, 9))},
  };
  for (const auto& [arguments, code] : cases) {
    EXPECT_EQ(TestClient::code(client.request("alloy.mount", arguments)), code) << arguments;
  }
}

TEST_F(Equipment, TheBestAlloysGoWhereTheWorstAre) {
  client.request("test.alloys");
  client.request("equip.mount", R"("piece":1,"tank":18)");
  client.request("equip.mount", R"("piece":2,"tank":18)");
  client.request("garage.embattle", R"("tanks":[18,0,0,0,0,0])");
  client.request("alloy.raise", R"("kind":16,"level":1)");
  client.request("alloy.mount", R"("piece":1,"slot":1,"level":1)");
  const Json best = client.request("alloy.mount_best");
  const Json armoury = best["changes"]["armoury"];
  EXPECT_EQ(armoury["pieces"]["2"]["alloys"].dump(), "[0,2,0]") << best.dump();
  EXPECT_FALSE(armoury["pieces"]["1"].exists()) << "nothing better is left";
  EXPECT_TRUE(armoury["alloys"]["16"]["2"].isNull());
}

}  // namespace
