#include "server/PlaceRanking.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <thread>

#include "TestServer.h"
#include "rules/Holdings.h"
#include "rules/contest/Duel.h"

namespace {

bool dies = false, takesLong = false;

const Ranking nightly{{.name = "test.nightly",
                       .closing = Closing::Daily,
                       .hour = 22,
                       .pay = [](Request& request, Contender who, int64_t place, int64_t) {
                         if (dies && place == 2) throw StorageError("killed");
                         if (takesLong) std::this_thread::sleep_for(std::chrono::milliseconds(5));
                         if (takesLong && place == 4)
                           throw std::logic_error("expected by the test");
                         request.credit(PlayerId{who.id}, {{place, AwardType::Diamond, 0}});
                       }}};
const Ranking crowded{
    {.name = "test.crowded",
     .closing = Closing::Daily,
     .competitors = {.count = 500, .lowest = 10, .highest = 100, .score = [](int level) {
                       return int64_t{level} * 100;
                     }}}};
const Ranking sparse{
    {.name = "test.sparse",
     .closing = Closing::Daily,
     .competitors = {.count = 3, .lowest = 10, .highest = 40, .score = [](int level) {
                       return int64_t{level};
                     }}}};
const PlaceRanking ladder{"test.ladder"};

const Feature scores{{"test.score",
                      [](Request& request) {
                        const Ranking* ranking = Ranking::find(request.arg<std::string>("name"));
                        ranking->add(request, request.playerId(), request.arg<int64_t>("score"));
                        request.answer("place", ranking->placeOf(request, request.playerId()));
                        return Outcome{};
                      }},
                     {"test.take", [](Request& request) {
                        ladder.enter(request, request.playerId(), 20000);
                        ladder.take(request, request.playerId(), request.arg<int64_t>("place"));
                        return Outcome{};
                      }}};

struct Someone {
  Someone(TestServer& test, const std::string& name) : client(test, std::string(32, 'k') + name) {
    client.play(name);
  }
  int64_t score(const char* ranking, int64_t score) {
    return client
        .request("test.score", "\"name\":\"" + std::string(ranking) +
                                   "\",\"score\":" + std::to_string(score))["place"]
        .integer();
  }
  std::vector<RankRow> list(const char* ranking, int from = 1) {
    answer = client.request("ranking.list", "\"name\":\"" + std::string(ranking) +
                                                "\",\"from\":" + std::to_string(from));
    std::vector<RankRow> rows;
    Fields::read(answer["rows"], rows);
    return rows;
  }
  TestClient client;
  Json answer;
};

TEST(Rankings, TiesGoToTheFirst) {
  TestServer test;
  Someone a(test, "甲甲"), b(test, "乙乙"), c(test, "丙丙");
  EXPECT_EQ(a.score("test.nightly", 10), 1);
  EXPECT_EQ(b.score("test.nightly", 20), 1);
  EXPECT_EQ(c.score("test.nightly", 20), 2);
  EXPECT_EQ(a.score("test.nightly", 10), 3);
  const auto rows = a.list("test.nightly");
  ASSERT_EQ(rows.size(), 3u);
  EXPECT_EQ(rows[0].name, "乙乙");
  EXPECT_EQ(rows[1].name, "丙丙");
  EXPECT_EQ(rows[2].score, 20);
  EXPECT_EQ(a.answer["own"]["place"].integer(), 3);
}

int64_t storedDiamonds(const TestServer& test, int64_t player) {
  Player stored;
  test.server->storage().read("SELECT json FROM change WHERE owner = ? ORDER BY number", {player},
                              [&](auto& row) { stored.apply(Json::parse(row.text(0))); });
  return amountOf(stored, AwardType::Diamond, test.now);
}

TEST(Rankings, EachRunIsPaidOnceAlsoAfterWeeksWithoutAServer) {
  TestServer test;
  int64_t firstPlayer = 0, secondPlayer = 0;
  {
    Someone a(test, "甲甲"), b(test, "乙乙");
    a.score("test.nightly", 10);
    b.score("test.nightly", 5);
    const auto rows = a.list("test.nightly");
    firstPlayer = static_cast<int64_t>(rows.at(0).player);
    secondPlayer = static_cast<int64_t>(rows.at(1).player);
  }
  test.now += days(45);
  test.server.reset();
  dies = true;
  EXPECT_THROW(test.start(), StorageError);  // when the first one has been paid
  dies = false;
  for (int start = 0; start < 3; ++start) test.restart(), test.now += days(1);
  EXPECT_EQ(storedDiamonds(test, firstPlayer), 1);
  EXPECT_EQ(storedDiamonds(test, secondPlayer), 2);
}

// A day's awards for eight players, of whom the fourth can't be paid.
class LongAwards : public testing::Test {
 protected:
  LongAwards() {
    test.forMany = true;
    test.restart();
    for (int i = 0; i < 8; ++i) {
      Someone someone(test, "选手" + std::to_string(i));
      someone.score("test.nightly", 100 - i);
      const auto place = static_cast<size_t>(i);
      players.push_back(static_cast<int64_t>(someone.list("test.nightly").at(place).player));
    }
    test.now += days(1);
    takesLong = true;
  }
  ~LongAwards() override { takesLong = false; }

  void expectPaidOnce() {
    for (size_t i = 0; i < players.size(); ++i) {
      EXPECT_EQ(storedDiamonds(test, players[i]), i == 3 ? 0 : static_cast<int64_t>(i) + 1);
    }
  }

  TestServer test;
  std::vector<int64_t> players;
};

TEST_F(LongAwards, ArePaidInPortionsAcrossRestarts) {
  test.server->tick();
  int portions = 1;
  for (; test.server->work(); ++portions) {
    if (portions % 3 == 0) test.restart();
  }
  EXPECT_GT(portions, 8);
  expectPaidOnce();
}

TEST_F(LongAwards, ArePaidOnceByServersThatAreKilled) {
  test.server.reset();
  int kills = 0;
  std::chrono::duration<double, std::milli> life(10);
  for (bool isDone = false; !isDone;) {
    const pid_t child = fork();
    if (child == 0) {
      test.server = test.start();
      for (bool more = true; more;) {
        more = test.server->work();
        test.server->storage().commitGroup();
        test.server->storage().flush();
      }
      _exit(0);
    }
    std::this_thread::sleep_for(life);
    life *= 1.1;  // so that the slowest server gets there as well
    kill(child, SIGKILL);
    int result = 0;
    waitpid(child, &result, 0);
    isDone = WIFEXITED(result);
    kills += !isDone;
  }
  EXPECT_GT(kills, 0);
  test.server = test.start();
  expectPaidOnce();
}

TEST(Rankings, ADailyOneClosesAtItsHour) {
  TestServer test;
  constexpr Time closing = 1'700'402'400;  // the 19th of November 2023, 22 o'clock in China
  test.now = closing - 1;
  Someone a(test, "甲甲"), b(test, "乙乙");
  EXPECT_EQ(a.score("test.nightly", 10), 1);
  test.now = closing;
  EXPECT_EQ(b.score("test.nightly", 5), 1);
  test.now = closing + days(1) - 1;
  EXPECT_EQ(a.score("test.nightly", 4), 2);
}

TEST(Rankings, CompetitorsFillWhatNobodyHolds) {
  TestServer test;
  test.now = startOfDay(20000) + hours(23) + 3599;
  Someone a(test, "甲甲");
  const int64_t place = a.score("test.crowded", 2000);
  EXPECT_GT(place, 100);
  EXPECT_LT(place, 400);
  const auto rows = a.list("test.crowded", static_cast<int>(place) - 1);
  ASSERT_EQ(rows.size(), 20u);
  EXPECT_EQ(rows[1].name, "甲甲");
  EXPECT_GE(rows[0].score, 2000);
  EXPECT_LE(rows[2].score, 2000);
  EXPECT_EQ(a.list("test.crowded", 490).size(), 12u);
}

TEST(Rankings, CompetitorsInDuelsHaveScoresThatWinsAddUpTo) {
  TestServer test;
  Someone a(test, "甲甲");
  for (const char* name : {"cross_server", "olympics"}) {
    std::vector<RankRow> rows;
    for (int day = 0; day < 60 && rows.empty(); ++day) {
      test.now += days(1);
      rows = a.list(name);
    }
    ASSERT_FALSE(rows.empty()) << name;
    for (const RankRow& row : rows) EXPECT_EQ(row.score % easyPoints, 0) << name << row.score;
  }
}

TEST(Rankings, AreTheSameFromEachPlaceOn) {
  TestServer test;
  test.now = startOfDay(20000) + hours(23) + 3599;
  Someone last(test, "选手");
  last.score("test.sparse", 1);
  for (int i = 1; i < 9; ++i) Someone(test, "选手" + std::to_string(i)).score("test.sparse", 6 * i);
  const auto all = last.list("test.sparse");
  ASSERT_EQ(all.size(), 12u);
  for (size_t from = 1; from <= all.size() + 5; ++from) {
    const auto rows = last.list("test.sparse", static_cast<int>(from));
    ASSERT_EQ(rows.size(), from > all.size() ? 0 : all.size() + 1 - from);
    for (size_t i = 0; i < rows.size(); ++i) {
      EXPECT_EQ(rows[i].place, static_cast<int64_t>(from + i));
      EXPECT_EQ(rows[i].contender, all[from - 1 + i].contender) << from << ' ' << i;
    }
  }
}

TEST(Rankings, AWonPlaceChangesHands) {
  TestServer test;
  Someone a(test, "甲甲"), b(test, "乙乙");
  a.client.request("test.take", R"("place":7)");
  b.client.request("test.take", R"("place":7)");
  const auto rows = a.list("test.ladder", 7);
  ASSERT_EQ(rows.size(), 1u);
  EXPECT_EQ(rows[0].name, "乙乙");
  EXPECT_EQ(a.answer["own"]["place"].integer(), 20000);
}

}  // namespace
