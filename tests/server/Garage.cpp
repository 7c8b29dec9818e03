#include "rules/garage/Advancement.h"
#include "rules/garage/Embattle.h"

#include <gmock/gmock.h>

#include "TestServer.h"
#include "rules/Commander.h"
#include "rules/Holdings.h"
#include "rules/Unlocks.h"
#include "rules/garage/Newcomer.h"
#include "rules/garage/TankStrength.h"
#include "rules/garage/Training.h"
#include "server/Request.h"

namespace {

// A commander with two tanks, rich enough to advance one.
const Feature setUp{
    {"test.garage", [](Request& request) -> Outcome {
       request.player().edit<Commander>().level = 30;
       request.grant({{1, AwardType::Tank, 24}, {1, AwardType::Tank, 25}});
       request.grant({{600'000, AwardType::Silver, 0}, {2500, AwardType::AdvanceMaterial, 0}});
       request.player().edit<Garage>().tanks.at(TankId{24}).level = 35;
       return done;
     }}};

TEST(Garage, TakesOnlyWholeFormationsOfOwnTanks) {
  TestServer test;
  TestClient client(test);
  client.play();
  EXPECT_EQ(client.request("test.garage")["changes"]["garage"]["formation"].dump(),
            "[24,25,0,0,0,0]")
      << "new tanks take free places";

  const std::pair<const char*, int> cases[] = {
      {"[0,0,25,0,0,24]", 0},
      {"[25,0,25,0,0,0]", codeOf(tankPlacedTwice)},
      {"[24,26,0,0,0,0]", codeOf(tankNotOwned)},
      {"[0,0,0,0,0,0]", codeOf(formationEmpty)},
      {"[24]", codeOf(notUnderstood)},
  };
  for (const auto& [tanks, code] : cases) {
    EXPECT_EQ(
        TestClient::code(client.request("garage.embattle", R"("tanks":)" + std::string(tanks))),
        code)
        << tanks;
  }
}

// Six plain tanks, of which one is trained and equipped, and a far better one on the bench.
const Feature newcomer{{"test.newcomer", [](Request& request) -> Outcome {
                          for (const int tank : {1, 2, 3, 4, 5, 6, 58})
                            request.grant({{1, AwardType::Tank, tank}});
                          for (int tank = 1; tank <= 6; ++tank)
                            request.grant({{1, AwardType::Equip, 1}});
                          auto& pieces = request.player().edit<Armoury>().pieces;
                          for (int tank = 1; tank <= 6; ++tank)
                            pieces.at(PieceId{tank}).tank = TankId{tank};
                          pieces.at(PieceId{1}).level = 5;
                          for (auto& [id, tank] : request.player().edit<Garage>().tanks) {
                            if (id != TankId{58}) tank.level = 5;
                          }
                          request.grant({{10, AwardType::TankExpCard, 0}});
                          return done;
                        }}};

TEST(Garage, ABetterTankTakesOverWhatAWeakerOneHad) {
  TestServer test;
  TestClient client(test);
  client.play();
  client.request("test.newcomer");
  const auto power = [&] { return fightPower(formationOf(shippedTables(), client.player)); };
  const int64_t before = power();
  const auto better = findNewcomer(shippedTables(), client.player);
  ASSERT_TRUE(better);
  EXPECT_EQ(better->tank, TankId{58});
  EXPECT_EQ(better->cards, 4);
  const std::string instead = std::to_string(int(better->instead));
  EXPECT_EQ(TestClient::code(client.request("garage.replace", R"("tank":58,"instead":58)")),
            codeOf(tankNotOwned));
  client.request("garage.replace", R"("tank":58,"instead":)" + instead);
  client.request("garage.prepare", R"("tank":58)");
  EXPECT_GT(power(), before);
  EXPECT_EQ(client.player.get<Garage>().tanks.at(TankId{58}).level, 5);
  EXPECT_EQ(countOf(client.player, {1, AwardType::TankExpCard}, 0), 6);
  EXPECT_FALSE(findNewcomer(shippedTables(), client.player)) << "it would be sent back";
}

TEST(Garage, AReplacementStandsInTheLineOfItsClass) {
  TestServer test;
  TestClient client(test);
  client.play();
  client.request("test.newcomer");
  constexpr struct {
    const char *before, *tank, *instead, *after;
  } cases[] = {{"[2,3,4,1,5,6]", "58", "5", "[58,3,4,1,2,6]"},   // a heavy tank to the front
               {"[2,3,58,4,5,6]", "1", "2", "[4,3,58,1,5,6]"},   // a gun to the rear
               {"[1,3,4,58,5,6]", "2", "5", "[1,3,4,58,2,6]"}};  // a light one where it is
  for (const auto& [before, tank, instead, after] : cases) {
    client.request("garage.embattle", R"("tanks":)" + std::string(before));
    const Json answer = client.request(
        "garage.replace", R"("tank":)" + std::string(tank) + R"(,"instead":)" + instead);
    EXPECT_EQ(answer["changes"]["garage"]["formation"].dump(), after) << before;
  }
}

// One tank has learned much, and what cards there are go to the new one.
const Feature favourite{{"test.favourite", [](Request& request) -> Outcome {
                           const auto tank = request.arg<TankId>("tank");
                           request.grant({{50, AwardType::TankExpCard, 0}});
                           for (auto& [id, state] : request.player().edit<Garage>().tanks)
                             state.level = id == tank ? 10 : 1;
                           return done;
                         }}};

TEST(Garage, ATankThatWasReplacedIsNotOfferedAgain) {
  for (int trained = 1; trained <= 6; ++trained) {
    TestServer test;
    TestClient client(test);
    client.play();
    client.request("test.newcomer");
    client.request("test.favourite", R"("tank":)" + std::to_string(trained));
    const auto better = findNewcomer(shippedTables(), client.player);
    if (!better) continue;  // it couldn't learn enough
    const std::string tank = std::to_string(int(better->tank));
    const std::string instead = std::to_string(int(better->instead));
    const auto cards = [&] { return countOf(client.player, {1, AwardType::TankExpCard}, 0); };
    const int64_t before = cards();
    client.request("garage.replace", R"("tank":)" + tank + R"(,"instead":)" + instead);
    client.request("garage.prepare", R"("tank":)" + tank);
    EXPECT_EQ(before - cards(), better->cards) << instead << " of which " << trained;
    const auto next = findNewcomer(shippedTables(), client.player);
    EXPECT_FALSE(next && next->tank == better->instead) << instead << " of which " << trained;
  }
}

// Nobody carries anything, and the store has a piece for each.
const Feature unequipped{{"test.unequipped", [](Request& request) -> Outcome {
                            for (auto& [id, piece] : request.player().edit<Armoury>().pieces)
                              piece.tank = TankId{};
                            return done;
                          }}};

// Else one tank would carry everything, and all who are in store would serve on it.
TEST(Garage, NoTankTakesOverWhatIsInStore) {
  TestServer test;
  TestClient client(test);
  client.play();
  client.request("test.newcomer");
  client.request("test.unequipped");
  EXPECT_EQ(TestClient::code(client.request("garage.replace", R"("tank":0,"instead":1)")),
            codeOf(tankNotOwned));
  for (const auto& [id, piece] : client.player.get<Armoury>().pieces)
    EXPECT_EQ(piece.tank, TankId{});
}

// Two of the six have learned nothing yet, and are worth more than the weakest of the others.
const Feature secondMorning{{"test.second_morning", [](Request& request) -> Outcome {
                               for (const int tank : {18, 25, 37, 19, 16, 13, 38})
                                 request.grant({{1, AwardType::Tank, tank}});
                               for (const int tank : {18, 25, 37, 19})
                                 request.player().edit<Garage>().tanks.at(TankId{tank}).level = 14;
                               const int cards = request.arg<int>("cards");
                               if (cards > 0) request.grant({{cards, AwardType::TankExpCard, 0}});
                               return done;
                             }}};

TEST(Garage, ABetterTankTakesThePlaceOfTheOneWithTheLeastPower) {
  constexpr struct {
    int cards, instead;
  } cases[] = {{0, 16}, {60, 16}, {500, 19}};  // 500 teach everybody: 16 would be offered again
  for (const auto& [cards, instead] : cases) {
    TestServer test;
    TestClient client(test);
    client.play();
    client.request("test.second_morning", R"("cards":)" + std::to_string(cards));
    const auto better = findNewcomer(shippedTables(), client.player);
    ASSERT_TRUE(better) << cards;
    EXPECT_EQ(better->tank, TankId{38}) << cards;
    EXPECT_EQ(better->instead, TankId{instead}) << cards;
  }
}

TEST(Garage, CardsGoToTheBestTankFirst) {
  TestServer test;
  TestClient client(test);
  client.play();
  client.request("test.newcomer");
  client.request("test.unequipped");
  const auto better = findNewcomer(shippedTables(), client.player);
  ASSERT_TRUE(better);
  EXPECT_EQ(better->tank, TankId{58}) << "before those that make way are equipped";
  EXPECT_NE(better->instead, TankId{});

  // It took the place before there were cards.
  client.request("garage.replace", R"("tank":58,"instead":2)");
  client.request("garage.prepare", R"("tank":1)");
  client.request("test.favourite", R"("tank":1)");
  const auto behind = findNewcomer(shippedTables(), client.player);
  ASSERT_TRUE(behind);
  EXPECT_EQ(behind->tank, TankId{58});
  EXPECT_EQ(behind->instead, TankId{});
  TankId& lesson = client.player.edit<TrainingGround>().slots[0].tank;
  lesson = TankId{58};
  EXPECT_EQ(cardsToCatchUp(client.player, TankId{58}), 0) << "a tank in a lesson takes none";
  lesson = {};
  for (auto& [id, piece] : client.player.edit<Armoury>().pieces)
    piece.tank = id == PieceId{2} ? TankId{58} : TankId{int(id)};
  auto& tanks = client.player.edit<Garage>().tanks;
  tanks.at(TankId{1}).level = 12;
  tanks.at(TankId{3}).level = 5;
  EXPECT_FALSE(findNewcomer(shippedTables(), client.player)) << "cards that are too few are saved";
  client.request("garage.prepare", R"("tank":58)");
  EXPECT_EQ(client.player.get<Garage>().tanks.at(TankId{58}).level, 10);
}

TEST(Garage, AdvancesATankForItsPrice) {
  TestServer test;
  TestClient client(test);
  client.play();
  EXPECT_EQ(TestClient::code(client.request("tank.advance", R"("tank":24)")),
            codeOf(featureClosed));
  client.request("test.garage");
  EXPECT_EQ(TestClient::code(client.request("tank.advance", R"("tank":25)")),
            codeOf(tankLevelTooLow));
  const Json advanced = client.request("tank.advance", R"("tank":24)");
  EXPECT_EQ(advanced["changes"]["garage"]["tanks"]["24"]["advance"].integer(), 1);
  EXPECT_EQ(advanced["changes"]["commander"]["resources"]["20"].integer(), 0);
  EXPECT_EQ(TestClient::code(client.request("tank.advance", R"("tank":24)")),
            codeOf(tankLevelTooLow));
}

}  // namespace
