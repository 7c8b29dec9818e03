#include <gmock/gmock.h>

#include "TestServer.h"
#include "rules/Tally.h"
#include "rules/garage/Crew.h"
#include "rules/garage/MilitaryRank.h"
#include "rules/garage/Missions.h"
#include "rules/garage/TankSet.h"
#include "rules/garage/TankStrength.h"
#include "rules/garage/WarSoul.h"
#include "rules/talk/Review.h"
#include "server/Request.h"

namespace {

const Tables& tables = shippedTables();
constexpr TankId ours{18};

const Feature setUp{
    {"test.strength",
     [](Request& request) -> Outcome {
       request.player().edit<Commander>().level = request.arg<int>("level");
       request.player().edit<Exploits>().held = 1'000'000;
       request.grant({{1, AwardType::Tank, 18},
                      {100'000'000, AwardType::Silver, 0},
                      {660, AwardType::Diamond, 0},
                      {100'000, AwardType::SoulFragment, 0},
                      {1425, AwardType::PurpleIron, 0}});
       return done;
     }},
    {"test.strength_give",
     [](Request& request) -> Outcome {
       request.grant({{1, request.arg<AwardType>("type"), request.arg<int>("which")}});
       return done;
     }},
    {"test.strength_lose_tanks", [](Request& request) -> Outcome {
       std::erase_if(request.player().edit<Garage>().tanks,
                     [](auto& tank) { return tank.first != ours; });
       return done;
     }}};

std::vector<Review> reviewsIn(const Json& answer) {
  std::vector<Review> reviews;
  Fields::read(answer["reviews"], reviews);
  return reviews;
}

struct Strength : testing::Test {
  TestServer test;
  TestClient client{test};
  Player& player = client.player;

  Json ask(const std::string& request, const std::string& arguments = "") {
    return client.request(request, arguments);
  }
  int codeFor(const std::string& request, const std::string& arguments = "") {
    return TestClient::code(ask(request, arguments));
  }
  void begin(int level) {
    client.play();
    ask("test.strength", "\"level\":" + std::to_string(level));
  }
  void give(AwardType type, int id) {
    ask("test.strength_give",
        "\"type\":" + std::to_string(int(type)) + ",\"which\":" + std::to_string(id));
  }
  Attributes ofTank() { return attributesOf(tables, player, ours); }
};

TEST_F(Strength, ASetNeedsAllItsTanksOnceAndIsRaisedForItsIron) {
  begin(60);
  for (const int tank : {28, 106, 121}) give(AwardType::Tank, tank);
  EXPECT_EQ(codeFor("tank_set.raise", R"("set":13)"), codeOf(setIncomplete));
  give(AwardType::Tank, 81);
  ask("test.strength_lose_tanks");
  const Attributes before = ofTank();
  EXPECT_EQ(codeFor("tank_set.raise", R"("set":13)"), 0) << "what was decomposed counts";
  EXPECT_EQ(ofTank() - before, Attributes(1584, 792, 11880));
  EXPECT_EQ(codeFor("tank_set.raise", R"("set":13)"), 0);
  EXPECT_EQ(player.get<Commander>().resources.at(AwardType::PurpleIron), 0);
  EXPECT_EQ(ofTank() - before, tables.of<SetStar>().at("13_2").sum()) << "in place of the first";
  EXPECT_EQ(codeFor("tank_set.raise", R"("set":13)"), codeOf(shortOf(AwardType::PurpleIron)));
  EXPECT_EQ(codeFor("tank_set.raise", R"("set":99)"), codeOf(setIncomplete));
}

TEST_F(Strength, OneMemberSitsOnEachSeatAndMakesRoomForABetterOne) {
  begin(12);
  for (const int kind : {28, 30, 34, 26}) give(AwardType::Crew, kind);  // pieces 1 to 4
  const Attributes before = ofTank();
  ask("crew.serve", R"("member":1,"tank":18)");
  EXPECT_EQ(ofTank() - before, Attributes(56, 28, 280));
  ask("crew.serve_best", R"("tank":18)");
  EXPECT_EQ(ofTank() - before, Attributes(224 + 160, 112, 1120));
  EXPECT_EQ(player.get<Barracks>().crew.at(PieceId{1}).tank, TankId{});
  EXPECT_EQ(codeFor("crew.serve", R"("member":4,"tank":18)"), codeOf(traineesDontServe));
  EXPECT_EQ(codeFor("crew.serve", R"("member":2,"tank":19)"), codeOf(tankNotOwned));
}

TEST_F(Strength, SpentCrewPassOnAllTheirExperience) {
  begin(12);
  for (const int kind : {30, 26, 28, 27}) give(AwardType::Crew, kind);
  ask("crew.serve", R"("member":3,"tank":18)");
  EXPECT_EQ(codeFor("crew.raise", R"("member":1,"spent":[2,3])"), codeOf(crewOnDuty));
  EXPECT_EQ(codeFor("crew.raise", R"("member":1,"spent":[1])"), codeOf(crewNotOwned));
  EXPECT_EQ(player.get<Barracks>().crew.size(), 4u);
  ask("crew.raise", R"("member":1,"spent":[2])");
  EXPECT_EQ(player.get<Barracks>().crew.at(PieceId{1}).exp, 2000);
  EXPECT_EQ(codeFor("crew.raise", R"("member":3,"spent":[1])"), 0);
  EXPECT_EQ(player.get<Barracks>().crew.at(PieceId{3}).exp, 2000 + 200);
  // Their level goes by what they have learned, also above the commander's.
  for (int id = 4; id < 8; ++id) {
    ask("crew.raise", R"("member":3,"spent":[)" + std::to_string(id) + "]");
    give(AwardType::Crew, 27);
  }
  EXPECT_EQ(levelOf(tables, player.get<Barracks>().crew.at(PieceId{3})), 13);
}

TEST_F(Strength, SpareCrewAreThoseWhomNoFieldedTankCouldUse) {
  begin(20);
  player.edit<Garage>().formation = {ours};
  for (const int kind : {28, 28, 30, 26}) give(AwardType::Crew, kind);
  ask("crew.serve", R"("member":1,"tank":18)");
  // The second learns more than the first, and the third is of a better kind.
  ask("crew.raise", R"("member":2,"spent":[4])");
  EXPECT_EQ(spareCrew(tables, player), std::vector<PieceId>{});
  // Once the first one is ahead, what the second has learned is no reason to keep them.
  give(AwardType::Crew, 26);
  give(AwardType::Crew, 26);
  ask("crew.raise", R"("member":1,"spent":[5,6])");
  EXPECT_EQ(spareCrew(tables, player), std::vector{PieceId{2}});
}

TEST_F(Strength, CrewIsDrawnForItsPriceWhileThereIsRoom) {
  begin(12);
  const int64_t before = player.get<Commander>().resources.at(AwardType::Silver);
  for (int i = 0; i < barracksRoom / 10; ++i) {
    EXPECT_EQ(codeFor("crew.draw", R"("pool":1,"count":10)"), 0);
  }
  EXPECT_EQ(before - player.get<Commander>().resources.at(AwardType::Silver),
            barracksRoom * 10'000);
  EXPECT_EQ(codeFor("crew.draw", R"("pool":1,"count":1)"), codeOf(barracksFull));
  EXPECT_EQ(codeFor("crew.draw", R"("pool":1,"count":1000000)"), codeOf(notUnderstood));
  for (const auto& [id, member] : player.get<Barracks>().crew) {
    EXPECT_LT(tables.of<CrewKind>().at(member.kind).quality, QualityType::Orange);
  }
}

TEST_F(Strength, TenVeteransCostTenTimesOne) {
  begin(12);
  const auto pay = [&](const std::string& count) {
    const int64_t before = player.get<Commander>().resources.at(AwardType::Diamond);
    EXPECT_EQ(codeFor("crew.draw", R"("pool":2,"count":)" + count), 0);
    return before - player.get<Commander>().resources.at(AwardType::Diamond);
  };
  const int64_t one = pay("1");
  EXPECT_GT(one, 0);
  EXPECT_EQ(pay("10"), 10 * one);
}

TEST_F(Strength, ASoulGivesItsFragmentsBackWhenABetterOneComes) {
  begin(60);
  const Attributes before = ofTank();
  const int64_t fragments = player.get<Commander>().resources.at(AwardType::SoulFragment);
  for (int i = 0; i < 11; ++i) EXPECT_EQ(codeFor("soul.raise", R"("tank":18,"slot":0)"), 0);
  EXPECT_EQ(soulsOf(player, ours)[0].kind, 2) << "after ten levels it is the next better one";
  EXPECT_EQ(ofTank()[AttributeType::Attack] - before[AttributeType::Attack],
            tables.of<SoulKind>().at(2).amount);
  ask("soul.raise", R"("tank":18,"slot":0)");
  give(AwardType::WarSoul, 4);
  ask("soul.mount_best", R"("tank":18)");
  EXPECT_EQ(soulsOf(player, ours)[0].kind, 4);
  EXPECT_EQ(player.get<WarSouls>().souls, (std::map<int, int64_t>{{2, 1}}));
  // The first soul, and its ten steps to the next one.
  EXPECT_EQ(fragments - player.get<Commander>().resources.at(AwardType::SoulFragment),
            20 + 20 * 55);
  EXPECT_EQ(codeFor("soul.mount", R"("tank":18,"soul":4)"), codeOf(soulNotOwned));
  EXPECT_EQ(codeFor("soul.raise", R"("tank":18,"slot":3)"), codeOf(soulSlotClosed));
  EXPECT_EQ(codeFor("soul.raise", R"("tank":18,"slot":4000000000)"), codeOf(soulSlotClosed));
}

TEST_F(Strength, SparedSoulsBecomeHalfOfWhatTheyAreMadeFrom) {
  begin(60);
  ask("soul.raise", R"("tank":18,"slot":0)");
  for (const int soul : {2, 2, 7}) give(AwardType::WarSoul, soul);
  const auto fragments = [&] {
    return player.get<Commander>().resources.at(AwardType::SoulFragment);
  };
  const int64_t before = fragments();
  EXPECT_EQ(codeFor("soul.dissolve", R"("souls":{"2":3})"), codeOf(soulNotOwned));
  EXPECT_EQ(codeFor("soul.dissolve", R"("souls":{"2":1,"7":-1})"), codeOf(soulNotOwned));
  EXPECT_EQ(codeFor("soul.dissolve", R"("souls":{"99":1})"), codeOf(soulNotOwned));
  EXPECT_EQ(codeFor("soul.dissolve", R"("souls":{})"), codeOf(soulNotOwned));
  EXPECT_EQ(fragments(), before);
  // Every tank of the formation may want one.
  player.edit<Garage>().formation = {ours};
  EXPECT_EQ(spareSouls(tables, player), (SoulCounts{{2, 1}}));
  EXPECT_EQ(codeFor("soul.dissolve", R"("souls":{"2":1})"), 0);
  EXPECT_EQ(fragments() - before, (20 + 20 * 55) / 2);
  EXPECT_EQ(player.get<WarSouls>().souls, (std::map<int, int64_t>{{2, 1}, {7, 1}}));
}

TEST_F(Strength, ATankThatIsGivenUpLeavesItsSouls) {
  begin(60);
  // The formation is full when the last one comes.
  for (const int tank : {28, 34, 35, 81, 106, 121, 50}) give(AwardType::Tank, tank);
  const auto fragments = [&] {
    return player.get<Commander>().resources.at(AwardType::SoulFragment);
  };
  const int64_t before = fragments();
  for (int i = 0; i < 3; ++i) ask("soul.raise", R"("tank":50,"slot":1)");
  EXPECT_EQ(codeFor("decompose.run", R"("scrap":{"tanks":[50]})"), 0);
  EXPECT_EQ(player.get<WarSouls>().souls, (std::map<int, int64_t>{{6, 1}}));
  EXPECT_EQ(before - fragments(), 20) << "which the soul itself took";
  EXPECT_TRUE(hadTank(player, TankId{50})) << "it stays in the catalogue";
}

TEST_F(Strength, TenStudiesLeadToAPromotionThatMayFail) {
  begin(50);
  const Attributes before = ofTank();
  EXPECT_EQ(codeFor("rank.promote"), codeOf(studiesIncomplete));
  for (int day = 0; player.get<Career>().passed < studiesOfRank; ++day) {
    for (int i = 0; i < studiesADay && player.get<Career>().passed < studiesOfRank; ++i) {
      ASSERT_EQ(codeFor("rank.study"), 0);
    }
    if (day == 0) {
      EXPECT_EQ(codeFor("rank.study"), codeOf(studiedEnough));
    }
    test.now += days(1);
  }
  EXPECT_EQ(ofTank() - before, Attributes(220, 110, 1650));
  EXPECT_EQ(player.get<Exploits>().held, 1'000'000 - 10 * 64);
  EXPECT_EQ(codeFor("rank.study"), codeOf(studiesComplete));
  int tries = 0;
  while (player.get<Career>().rank == 1 && ++tries < 100) ask("rank.promote");
  EXPECT_EQ(player.get<Exploits>().held,
            1'000'000 - 640 - tries * tables.of<MilitaryRank>().at(1).exploits);
  EXPECT_EQ(rankBonus(tables, player, ours), tables.of<MilitaryRank>().at(2).total);
  EXPECT_EQ(codeFor("rank.claim_award"), 0);
  EXPECT_EQ(codeFor("rank.claim_award"), codeOf(rankAwardTaken));
}

TEST_F(Strength, EachPlayerReviewsATankOnceAndLikesAReviewOnce) {
  begin(60);
  TestClient other{test, std::string(32, 'o'), "there"};
  other.play("读者");
  ask("review.write", R"("tank":18,"text":"不错")");
  const Json mine = ask("review.write", R"("tank":18,"text":"皮实耐用')--")");
  const std::string id = std::to_string(reviewsIn(mine).at(0).id);
  EXPECT_EQ(TestClient::code(other.request("review.like", "\"review\":" + id)), 0);
  EXPECT_EQ(TestClient::code(other.request("review.like", "\"review\":" + id)),
            codeOf(reviewLiked));
  EXPECT_EQ(codeFor("review.like", "\"review\":" + id), codeOf(ownReview));
  other.request("review.write", R"("tank":18,"text":"同意")");
  const auto all = reviewsIn(other.request("review.list", R"("tank":18)"));
  ASSERT_EQ(all.size(), 2u);
  EXPECT_EQ(all[0].text, "皮实耐用')--");
  EXPECT_EQ(all[0].likes, 1);
  EXPECT_TRUE(all[0].liked);
  EXPECT_NE(codeFor("review.write", R"("tank":18,"text":"  ")"), 0);
  EXPECT_NE(codeFor("review.write", R"("tank":999,"text":"好")"), 0);
}

}  // namespace
