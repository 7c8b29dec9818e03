#include <gmock/gmock.h>

#include "TestServer.h"
#include "rules/Account.h"
#include "server/Request.h"

namespace {

const Feature guesses{{"test.guess", [](Request& request) -> Outcome {
                         for (int i = 0; i < 100; ++i) {
                           request.rateLimits().addFailed({"address " + std::to_string(i)},
                                                          "general", request.now());
                         }
                         return done;
                       }}};

// A feature of the test's own: two players share a counter, and one may refuse half-way.
struct Counter {
  std::string note;
  static constexpr const char* section = "testCounter";
  int value = 0;
  void fields(auto& f) { f("value", value), f("note", note); }
};

const Feature counting{
    {"test.count",
     [](Request& request) -> Outcome {
       auto& counter = request.player().edit<Counter>();
       counter.note = request.arg<std::string>("note", counter.note);
       request.answer("count", ++counter.value);
       return done;
     }},
    {"test.refuse",
     [](Request& request) -> Outcome {
       request.player().edit<Counter>().value = 1000;
       request.storage().write("UPDATE account SET name = 'lost'", {});
       return notUnderstood;
     }},
    {"test.fail",
     [](Request& request) -> Outcome {
       request.player().edit<Counter>().value = 1000;
       throw std::runtime_error("expected by the test");
     }},
    {"test.give",
     [](Request& request) -> Outcome {
       ++request.player(request.arg<PlayerId>("to")).edit<Counter>().value;
       return done;
     }},
    {"test.damage",
     [](Request& request) -> Outcome {
       request.storage().write(
           "INSERT INTO state VALUES (?, '{') ON CONFLICT (owner) DO UPDATE SET json = '{'",
           {static_cast<int64_t>(request.playerId())});
       return done;
     }},
};

TEST(OwnersOfAccounts, ArentLockedOutByOthersWrongPasswords) {
  TestServer test;
  const std::string login =
      R"("name":"general","password":"secret","token":")" + std::string(32, 't') + '"';
  TestClient home(test, std::string(32, 'h'), "home");
  EXPECT_EQ(TestClient::code(home.request("account.register", login)), 0);
  home.request("test.guess");
  EXPECT_EQ(TestClient::code(home.request("account.login", login)), 0);
  TestClient stranger(test, std::string(32, 's'), "elsewhere");
  EXPECT_EQ(TestClient::code(stranger.request("account.login", login)), codeOf(tooManyTries));
}

TEST(Sessions, ARepeatedRequestIsDoneOnceEvenAfterARestart) {
  TestServer test;
  Json first;
  const std::string request = R"({"id":50,"do":"test.count"})";
  {
    TestClient client(test);
    client.play();
    first = client.sendText(request);
    EXPECT_EQ(first["count"].integer(), 1);
    EXPECT_EQ(client.sendText(request).dump(), first.dump());
  }
  test.restart();
  TestClient client(test);
  EXPECT_EQ(client.sendText(request).dump(), first.dump());
  client.lastId = 50;
  EXPECT_EQ(client.request("test.count")["count"].integer(), 2);
}

TEST(Sessions, AStateIsWholeAfterItsChangesWereGathered) {
  TestServer test;
  {
    TestClient client(test);
    client.play();
    client.request("test.count", R"("note":")" + std::string(70'000, 'n') + '"');
    client.request("test.count");
  }
  test.restart();
  TestClient client(test);
  client.lastId = 50;
  EXPECT_EQ(client.request("test.count")["count"].integer(), 3);
}

TEST(Sessions, AClientGetsAllChangesThatNobodyHasReadSinceARestart) {
  TestServer test;
  {
    TestClient client(test);
    client.play();
    for (int i = 0; i < 3; ++i) client.request("test.count");
  }
  test.restart();
  TestClient client(test);
  client.lastId = 50;
  const Json state = client.request("state.refresh", R"("whole":true)")["state"];
  EXPECT_EQ(state["testCounter"]["value"].integer(), 3);
}

TEST(Sessions, ARefusedOrFailedRequestChangesNothing) {
  TestServer test;
  TestClient client(test);
  client.play();
  client.request("test.count");
  EXPECT_NE(TestClient::code(client.request("test.refuse")), 0);
  testing::internal::CaptureStderr();
  EXPECT_NE(TestClient::code(client.request("test.fail")), 0);
  EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::HasSubstr("expected by the test"));
  EXPECT_EQ(client.request("test.count")["count"].integer(), 2);
}

TEST(Sessions, AnAnswerHoldsWhatChanged) {
  TestServer test;
  TestClient client(test);
  const auto role = client.play("张三");
  EXPECT_EQ(role["state"]["commander"]["name"].text(), "张三");
  client.request("test.count");  // the first request of a day may bring more
  EXPECT_EQ(client.request("test.count")["changes"].dump(), R"({"testCounter":{"value":2}})");
}

TEST(Sessions, AConnectionMayBreakBeforeTheRoleIsCreated) {
  TestServer test;
  {
    TestClient client(test);
    client.request("account.create_guest", R"("token":")" + std::string(32, 't') + '"');
    client.request("district.enter", R"("district":2)");
  }
  TestClient client(test);
  client.lastId = 2;
  const Json role = client.request("role.create", R"("head":1,"name":"张三")");
  EXPECT_EQ(role["state"]["commander"]["name"].text(), "张三");
}

TEST(Sessions, AGlanceAtAnotherDistrictDoesntHideTheRole) {
  TestServer test;
  TestClient client(test);
  const std::string login = R"("token":")" + std::string(32, 't') + '"';
  const auto lastDistrict = [&] {
    return client.request("account.resume", login)["account"]["district"].integer();
  };
  client.request("account.create_guest", login);
  client.request("district.enter", R"("district":3)");
  EXPECT_EQ(lastDistrict(), 3);  // where the first role will be
  client.request("district.enter", R"("district":1)");
  client.request("role.create", R"("head":1,"name":"张三")");
  client.request("district.enter", R"("district":2)");
  EXPECT_EQ(lastDistrict(), 1);
  client.request("district.enter", R"("district":3)");
  client.request("role.create", R"("head":1,"name":"李四")");
  EXPECT_EQ(lastDistrict(), 3);
  client.request("district.enter", R"("district":1)");
  client.request("district.enter", R"("district":2)");
  EXPECT_EQ(lastDistrict(), 1) << "where it played last, not its newest role";
}

TEST(Sessions, AnUnreadableStateNeverPassesForAnEmptyOne) {
  TestServer test;
  {
    TestClient client(test);
    client.play();
    client.request("test.damage");
  }
  test.restart();
  TestClient client(test);
  client.lastId = 100;
  testing::internal::CaptureStderr();
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(TestClient::code(client.request("test.count")), static_cast<int>(serverFault));
  }
  testing::internal::GetCapturedStderr();
}

TEST(Sessions, ChangesByOthersArePushed) {
  TestServer test;
  TestClient giver(test, std::string(32, 'a')), receiver(test, std::string(32, 'b'));
  giver.play("甲方");
  const auto role = receiver.play("乙方");
  const auto id = role["state"]["commander"]["id"].dump();
  EXPECT_EQ(TestClient::code(giver.request("test.give", "\"to\":" + id)), 0);
  ASSERT_EQ(receiver.pushes.size(), 1u);
  EXPECT_EQ(receiver.pushes[0].dump(), R"({"content":{"testCounter":{"value":1}},"do":"changes"})");
}

TEST(Sessions, ADeviceThatWasAsleepHearsOfTheSecondOne) {
  TestServer test;
  TestClient(test, std::string(32, 'a')).play();
  TestClient second(test, std::string(32, 'b'));
  second.request("account.resume", R"("token":")" + std::string(32, 't') + "指挥官\"");
  second.request("district.enter", R"("district":1)");
  for (const size_t told : {1, 0}) {
    TestClient first(test, std::string(32, 'a'));
    EXPECT_EQ(first.pushes.size(), told);
    first.lastId = 10;
    EXPECT_EQ(TestClient::code(first.request("test.count")), 1003);
  }
  EXPECT_EQ(TestClient::code(second.request("test.count")), 0);
}

TEST(Sessions, TheSecondDeviceSendsTheFirstAway) {
  TestServer test;
  TestClient first(test, std::string(32, 'a')), second(test, std::string(32, 'b'));
  first.play();
  const std::string token = R"("token":")" + std::string(32, 't') + "指挥官\"";
  EXPECT_EQ(TestClient::code(second.request("account.resume", token)), 0);
  EXPECT_TRUE(second.request("district.enter", R"("district":1)")["state"].isObject());
  ASSERT_EQ(first.pushes.size(), 1u);
  EXPECT_EQ(first.pushes[0]["do"].text(), "session.replaced");
  EXPECT_EQ(TestClient::code(first.request("test.count")), 1003);
  TestClient back(test, std::string(32, 'a'));
  EXPECT_EQ(back.pushes.size(), 1u);  // it may have slept
  back.lastId = 10;
  EXPECT_EQ(TestClient::code(back.request("test.count")), 1003);
  EXPECT_EQ(TestClient::code(second.request("test.count")), 0);
}

}  // namespace
