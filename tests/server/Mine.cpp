#include "rules/mine/Mine.h"

#include <gtest/gtest.h>

#include <utility>

#include "TestServer.h"
#include "rules/Holdings.h"
#include "rules/Notice.h"
#include "rules/garage/Odds.h"
#include "rules/mine/RareMine.h"
#include "server/Request.h"
#include "server/mine/Mine.h"

namespace {

bool failing = false;  // as if the server died once the fight was over

const ActListener failure{[](Request&, const Deed& deed) {
  if (failing && deed.act == Act::PlunderedMine) throw std::runtime_error("expected by the test");
}};

const Feature help{{"test.mine",
                    [](Request& request) -> Outcome {
                      request.player().edit<Commander>().level = 40;
                      request.player().edit<Commander>().energy = 1000;
                      auto& garage = request.player().edit<Garage>();
                      garage.tanks[TankId{47}] = {.level = request.arg<int>("strength")};
                      garage.formation = {TankId{47}};
                      return done;
                    }},
                   {"test.target",
                    [](Request& request) -> Outcome {
                      request.player().edit<Mine>().targets = {request.arg<PlayerId>("who")};
                      return done;
                    }},
                   {"test.raided",
                    [](Request& request) -> Outcome {
                      tellOfRaid(request, {.raider = request.playerId(),
                                           .victim = request.arg<PlayerId>("who"),
                                           .time = request.now() - request.arg<Time>("ago")});
                      return done;
                    }},
                   {"test.amounts", [](Request& request) -> Outcome {
                      const Player& player = request.player();
                      request.answer("silver", amountOf(player, AwardType::Silver, request.now()));
                      request.answer("stock", mineStock(request.tables(), player, request.now()));
                      request.answer("notices", player.get<Notices>());
                      return done;
                    }}};

struct Amounts {
  int64_t silver, stock;
  int64_t sum() const { return silver + stock; }
};

class Player1 : public TestClient {
 public:
  Player1(TestServer& test, const std::string& name, int strength)
      : TestClient(test, std::string(32, name[0])) {
    play(name);
    request("test.mine", "\"strength\":" + std::to_string(strength));
    id = request("test.id")["player"].integer();
  }
  Amounts amounts() {
    const Json answer = request("test.amounts");
    return {answer["silver"].integer(), answer["stock"].integer()};
  }
  Json raid(int64_t target) {
    request("test.target", "\"who\":" + std::to_string(target));
    return request("mine.raid", "\"target\":" + std::to_string(target));
  }
  int64_t id = 0;
};

const Feature ids{{"test.id", [](Request& request) -> Outcome {
                     request.answer("player", request.playerId());
                     return done;
                   }}};

struct MineTest : testing::Test {
  ~MineTest() override { failing = false; }
  TestServer test;
  Player1 victim{test, "victim", 1}, raider{test, "raider", 200}, other{test, "other", 200};
};

TEST_F(MineTest, FillsInHalfADayAndIsHarvestedOnce) {
  victim.request("mine.harvest");
  const int64_t silver = victim.amounts().silver;
  EXPECT_EQ(victim.amounts().stock, 0);
  EXPECT_EQ(TestClient::code(victim.request("mine.harvest")), codeOf(nothingToHarvest));
  test.now += hours(1);
  const int64_t hour = victim.amounts().stock;
  victim.request("mine.harvest");
  EXPECT_EQ(victim.amounts().silver, silver + hour);

  Player player;
  player.edit<Commander>().level = 40;
  player.edit<Mine>().settled = test.now;
  const Tables& tables = shippedTables();
  EXPECT_EQ(mineStock(tables, player, test.now + hours(1)), hour);
  EXPECT_EQ(mineStock(tables, player, test.now + hours(12)), 12 * hour);
  EXPECT_EQ(mineStock(tables, player, test.now + hours(40)), 12 * hour);

  player.edit<Mine>().stock = hour / 7;
  const Time full = mineFullAt(tables, player);
  EXPECT_LT(mineStock(tables, player, full - 1), 12 * hour);
  EXPECT_EQ(mineStock(tables, player, full), 12 * hour);
}

TEST_F(MineTest, ARaidTakesFromOneWhatItGivesToTheOther) {
  const Amounts before = victim.amounts(), robber = raider.amounts();
  ASSERT_EQ(TestClient::code(raider.raid(victim.id)), 0);
  const Amounts after = victim.amounts();
  EXPECT_EQ(before.stock - after.stock, before.stock * 70 / 100);
  EXPECT_EQ(raider.amounts().silver - robber.silver, before.stock - after.stock);
  EXPECT_EQ(after.silver, before.silver);
}

TEST_F(MineTest, NobodyIsRobbedTwiceOfTheSame) {
  ASSERT_EQ(TestClient::code(raider.raid(victim.id)), 0);
  const Amounts left = victim.amounts();
  EXPECT_EQ(TestClient::code(other.raid(victim.id)), codeOf(nothingToPlunder));  // came too late
  EXPECT_EQ(victim.amounts().stock, left.stock);
  test.now += hours(2);
  const int64_t grown = victim.amounts().stock - left.stock;
  const int64_t before = other.amounts().silver;
  ASSERT_EQ(TestClient::code(other.raid(victim.id)), 0);
  EXPECT_EQ(other.amounts().silver - before, grown * 70 / 100);
}

TEST_F(MineTest, TargetsTellWhetherARaidWouldBeWon) {
  const auto odds = [&](int64_t target) {
    raider.request("test.target", "\"who\":" + std::to_string(target));
    std::vector<MineTarget> targets;
    Fields::read(raider.request("mine.targets")["targets"], targets);
    return std::ranges::find(targets, PlayerId{target}, &MineTarget::id)->odds;
  };
  EXPECT_EQ(odds(victim.id), 100);
  const int even = odds(other.id);
  EXPECT_GT(even, 0);
  EXPECT_LT(even, 100);
  FightRecord fought;  // by which the client tells the odds once more
  Fields::read(raider.raid(other.id)["fight"], fought);
  const auto& [own, enemy] = std::tie(fought.attacker.formation, fought.defender.formation);
  EXPECT_EQ(even, int(oddsOf(shippedTables(), own, enemy)));
  raider.request("test.mine", "\"strength\":1");
  EXPECT_EQ(odds(other.id), 0);
}

TEST_F(MineTest, WhatWasHarvestedIsSafe) {
  const int64_t stock = victim.amounts().stock;
  victim.request("mine.harvest");
  const Amounts safe = victim.amounts();
  EXPECT_EQ(safe.stock, 0);
  EXPECT_GE(safe.silver, stock);
  EXPECT_EQ(TestClient::code(raider.raid(victim.id)), codeOf(nothingToPlunder));
  EXPECT_EQ(victim.amounts().silver, safe.silver);
}

TEST_F(MineTest, ARaidThatFailsHalfWayNeverHappened) {
  const int64_t all = victim.amounts().sum() + raider.amounts().sum();
  const int64_t stock = victim.amounts().stock;
  failing = true;
  EXPECT_EQ(TestClient::code(raider.raid(victim.id)), codeOf(serverFault));
  EXPECT_EQ(victim.amounts().stock, stock);
  EXPECT_EQ(victim.amounts().sum() + raider.amounts().sum(), all);
  failing = false;
  const Json first = raider.raid(victim.id);
  // The answer was lost: the same request again does nothing more.
  const Json repeated =
      raider.sendText("{\"id\":" + std::to_string(raider.lastId) +
                      ",\"do\":\"mine.raid\",\"target\":" + std::to_string(victim.id) + "}");
  EXPECT_EQ(repeated.dump(), first.dump());
  EXPECT_EQ(victim.amounts().sum() + raider.amounts().sum(), all);
}

// Somebody who stays away for a week finds a few raids, and still silver.
TEST_F(MineTest, ComputerCommandersRaidWithinLimits) {
  victim.request("mine.harvest");
  test.now += days(7);
  const Json raids = victim.request("test.amounts")["changes"]["mineNews"]["raids"];
  EXPECT_LE(raids.exists() ? raids.size() : 0, 3);
  EXPECT_GT(victim.amounts().stock, 0);
}

// Revenge is possible for a day after the raid, not after the player's return.
TEST_F(MineTest, ANoticeTellsWhenTheRaidWas) {
  int plundered = 0;
  for (int day = 0; day < 10; ++day) {
    test.now += days(1);
    victim.amounts();
    const auto& unseen = victim.player.get<Notices>().unseen;
    if (unseen.empty() || unseen.rbegin()->second.kind != NoticeKind::Plunder) continue;
    ++plundered;
    EXPECT_LT(unseen.rbegin()->second.time, test.now);
  }
  EXPECT_GT(plundered, 0);
}

// A computer commander's raid is told once somebody looks, when others may have followed it.
TEST_F(MineTest, ReportsBeginWithTheLatestRaid) {
  for (const int64_t ago : {hours(3), hours(1), hours(2)}) {
    raider.request("test.raided",
                   "\"who\":" + std::to_string(victim.id) + ",\"ago\":" + std::to_string(ago));
  }
  const auto& raids = raider.player.get<MineNews>().raids;
  ASSERT_EQ(raids.size(), 3u);
  EXPECT_TRUE(std::ranges::is_sorted(raids, std::greater{}, &RaidNews::time));
}

TEST_F(MineTest, FourRaidsAndOneRevenge) {
  test.now += hours(1);
  ASSERT_EQ(TestClient::code(raider.raid(victim.id)), 0);
  victim.request("test.mine", "\"strength\":500");
  const std::string target = "\"target\":" + std::to_string(raider.id);
  EXPECT_EQ(TestClient::code(victim.request("mine.raid", target)), 0);  // without being offered
  Notices notices;  // the raider isn't sent to take revenge: it isn't possible
  Fields::read(raider.request("test.amounts")["notices"], notices);
  ASSERT_FALSE(notices.unseen.empty());
  EXPECT_EQ(notices.unseen.rbegin()->second.text, 6327);
  EXPECT_NE(TestClient::code(victim.request("mine.raid", target)), 0);
  EXPECT_EQ(
      TestClient::code(raider.request("mine.raid", "\"target\":" + std::to_string(raider.id))),
      codeOf(ownMine));

  Mine mine;
  for (int i = 0; i < fullDrums; ++i) spendDrum(mine, test.now);
  EXPECT_EQ(drumsLeft(mine, test.now), 0);
  EXPECT_EQ(nextDrum(mine, test.now + minutes(20)), test.now + hours(1));
  EXPECT_EQ(drumsLeft(mine, test.now + hours(2)), 2);
  EXPECT_EQ(drumsLeft(mine, test.now + days(2)), fullDrums);
}

TEST_F(MineTest, NobodyRaidsForMuchLessThanTheyWereShown) {
  const std::string shown = "\"target\":" + std::to_string(victim.id) +
                            ",\"stock\":" + std::to_string(victim.amounts().stock);
  raider.request("test.target", "\"who\":" + std::to_string(victim.id));
  victim.request("mine.harvest");
  test.now += minutes(10);
  EXPECT_EQ(TestClient::code(raider.request("mine.raid", shown)), codeOf(nothingToPlunder));
  EXPECT_EQ(drumsLeft(raider.player.get<Mine>(), test.now), fullDrums);
  EXPECT_EQ(TestClient::code(raider.raid(victim.id)), 0);
}

// They had taken their best tanks out of the formation, and put them back once others had looked.
TEST_F(MineTest, NobodyRaidsAnEnemyWhoHasArmedSinceTheyWereShown) {
  raider.request("test.target", "\"who\":" + std::to_string(victim.id));
  const auto raidAsShown = [&](int64_t percent = 100) {
    std::vector<MineTarget> targets;
    Fields::read(raider.request("mine.targets")["targets"], targets);
    const auto shown = std::ranges::find(targets, PlayerId{victim.id}, &MineTarget::id);
    return "\"target\":" + std::to_string(victim.id) +
           ",\"power\":" + std::to_string(shown->power * percent / 100);
  };
  const std::string weak = raidAsShown();
  victim.request("test.mine", "\"strength\":100");
  EXPECT_EQ(TestClient::code(raider.request("mine.raid", weak)), codeOf(enemyStronger));
  EXPECT_EQ(drumsLeft(raider.player.get<Mine>(), test.now), fullDrums);
  EXPECT_EQ(TestClient::code(raider.request("mine.raid", raidAsShown(97))), 0);
}

struct RareMineTest : MineTest {
  static constexpr int freeMine = minesInArea;
  static std::string see(int mine, int64_t player, int owner = 0) {
    return "\"mine\":" + std::to_string(mine) + ",\"player\":" + std::to_string(player) +
           ",\"owner\":" + std::to_string(owner);
  }
};

TEST_F(RareMineTest, GoesToTheFirstPlayer) {
  EXPECT_EQ(TestClient::code(raider.request("rare_mine.occupy", see(freeMine, 0))), 0);
  EXPECT_EQ(TestClient::code(other.request("rare_mine.occupy", see(freeMine, 0))),
            codeOf(holderChanged));
  EXPECT_EQ(TestClient::code(raider.request("rare_mine.occupy", see(2 * freeMine, 0))),
            codeOf(holdsRareMine));
}

TEST_F(RareMineTest, PaysInFullWithAnEvent) {
  victim.request("rare_mine.occupy", see(freeMine, 0));
  const int64_t before = victim.amounts().silver;
  test.now += minutes(minutesToFull);
  const Json full = victim.request("rare_mine.collect", "\"mine\":" + std::to_string(freeMine));
  ASSERT_EQ(TestClient::code(full), 0);
  EXPECT_GE(full["event"].integer(), 1);
  AwardList awards;  // without the event's gain, which has its own dialog
  Fields::read(full["awards"], awards);
  ASSERT_EQ(awards.size(), 1u);
  EXPECT_EQ(awards.front().num, rareCap(shippedTables(), freeMine));
  EXPECT_GE(victim.amounts().silver - before, rareCap(shippedTables(), freeMine));
  EXPECT_EQ(
      TestClient::code(victim.request("rare_mine.collect", "\"mine\":" + std::to_string(freeMine))),
      codeOf(notYourRareMine));
}

TEST_F(RareMineTest, ARaiderGetsAllThatItHasEarned) {
  victim.request("rare_mine.occupy", see(freeMine, 0));
  test.now += minutes(30);
  const int64_t before = raider.amounts().silver, loser = victim.amounts().silver;
  const std::string weak = see(freeMine, victim.id) + ",\"power\":1";
  EXPECT_EQ(TestClient::code(raider.request("rare_mine.occupy", weak)), codeOf(enemyStronger));
  ASSERT_EQ(TestClient::code(raider.request("rare_mine.occupy", see(freeMine, victim.id))), 0);
  EXPECT_EQ(raider.amounts().silver - before, 30 * rareOutput(shippedTables(), freeMine));
  EXPECT_EQ(victim.amounts().silver, loser);
}

TEST_F(RareMineTest, ARaiderGetsNotMuchLessThanWasShown) {
  victim.request("rare_mine.occupy", see(freeMine, 0));
  const std::string shown = see(freeMine, victim.id) + ",\"since\":" + std::to_string(test.now);
  test.now += minutes(minutesToFull);
  victim.request("rare_mine.collect", "\"mine\":" + std::to_string(freeMine));
  victim.request("rare_mine.occupy", see(freeMine, 0));
  EXPECT_EQ(TestClient::code(raider.request("rare_mine.occupy", shown)), codeOf(nothingToPlunder));
  EXPECT_EQ(TestClient::code(raider.request("rare_mine.occupy", see(freeMine, victim.id))), 0);
}

TEST_F(RareMineTest, EndsByItselfAndPaysByMail) {
  victim.request("rare_mine.occupy", see(freeMine, 0));
  test.now += longestHold;
  // Somebody else looks first.
  EXPECT_EQ(TestClient::code(other.request("rare_mine.occupy", see(freeMine, 0))), 0);
  int mails = 0;
  victim.request("test.amounts");
  const Json all = victim.request("mail.collect_all");
  all["awards"].each([&](auto&, const Json&) { ++mails; });
  EXPECT_GE(mails, 1);
}

TEST(MineLevels, EachOneBringsMore) {
  int bonus = 0, choice = 0;
  for (const MineLevel& level : shippedTables().of<MineLevel>()) {
    EXPECT_GT(level.bonus, std::exchange(bonus, level.bonus)) << level.id;
    EXPECT_GT(level.choice, std::exchange(choice, level.choice)) << level.id;
  }
}

// A player who has kept up can take a mine of the own area from the game's owners.
TEST(RareMines, EachAreaHasOwners) {
  const auto areas = mineAreas(shippedTables());
  EXPECT_EQ(areas.front().band, 20);
  for (const MineArea& area : areas) EXPECT_GE(area.owners.size(), 5) << area.band;
  EXPECT_EQ(areas.at(size_t(areaFor(shippedTables(), 57)) - 1).band, 50);
}

TEST(RareMines, AnEventAddsSilverUpToItsFactor) {
  const AwardList gain = MineEvent{.silver = 1.5}.gain(1000);
  ASSERT_EQ(gain.size(), 1);
  EXPECT_EQ(gain[0].num, 500);
}

}  // namespace
