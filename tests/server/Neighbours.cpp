// What one address with many roles can't do to others, and whom nobody can pass for.
#include <gmock/gmock.h>

#include <fstream>

#include "TestServer.h"
#include "rules/Account.h"
#include "rules/GiftCode.h"
#include "rules/Holdings.h"
#include "rules/Mail.h"
#include "rules/Notice.h"
#include "rules/legion/Legion.h"
#include "rules/talk/Chat.h"
#include "rules/talk/Review.h"
#include "server/Log.h"
#include "server/Request.h"

namespace {

const Feature help{{"test.forget_looks",
                    [](Request& request) -> Outcome {
                      request.storage().write("DELETE FROM look", {});
                      return done;
                    }},
                   {"test.grow", [](Request& request) -> Outcome {
                      request.player().edit<Commander>().level = 30;
                      request.grant({{1000, AwardType::Diamond, 0}, {1, AwardType::Tank, 18}});
                      request.player().edit<Garage>().formation[0] = TankId{18};
                      return done;
                    }}};

std::string secret(int number) {
  return std::to_string(number) + std::string(32, 'k');
}

// Somebody of an address who has roles without end.
struct Crowd {
  TestServer& test;
  std::string address;
  int count = 0;

  std::unique_ptr<TestClient> next() {
    const std::string name = address.substr(0, 4) + "号" + std::to_string(++count);
    auto client = std::make_unique<TestClient>(test, secret(count) + address, address);
    EXPECT_EQ(TestClient::code(client->play(name)), 0) << name;
    return client;
  }
};

struct Neighbours : testing::Test {
  TestServer test;
  TestClient friendly{test, secret(1000), "far"}, victim{test, secret(2000), "away"};
  Crowd crowd{test, "near"};

  void SetUp() override {
    friendly.play("朋友");
    victim.play("好人");
  }
  int send(TestClient& from, int channel, const std::string& to) {
    return TestClient::code(from.request("chat.send", "\"channel\":" + std::to_string(channel) +
                                                          R"(,"text":"你好","to":")" + to + '"'));
  }
};

TEST_F(Neighbours, DontFillTheWorldChannelOrTheWhispersOfOthers) {
  EXPECT_EQ(send(friendly, 1, ""), 0);
  EXPECT_EQ(send(friendly, 3, "好人"), 0);
  int said = 0, whispered = 0;
  for (int i = 0; i < 30; ++i) {
    const auto client = crowd.next();
    for (int line = 0; line < 2; ++line) said += send(*client, 1, "") == 0;
    for (int line = 0; line < 2; ++line) whispered += send(*client, 3, "好人") == 0;
  }
  EXPECT_LT(said, linesKept);
  EXPECT_LT(whispered, linesKept);
  EXPECT_THAT(victim.request("chat.open").dump(), testing::HasSubstr("朋友"));
  // Two who talk to each other aren't held up.
  for (int i = 0; i < 40; ++i) {
    test.now += 15;
    EXPECT_EQ(send(friendly, 3, "好人"), 0);
    EXPECT_EQ(send(victim, 3, "朋友"), 0);
  }
}

TEST_F(Neighbours, DontSilenceEachOtherOnceTheyHavePlayedForAWhile) {
  const auto first = crowd.next(), second = crowd.next();
  for (TestClient* client : {first.get(), second.get()}) client->request("test.grow");
  test.now += days(1);
  while (send(*first, 1, "") == 0) test.now += 3;
  EXPECT_EQ(send(*second, 1, ""), 0);
}

TEST_F(Neighbours, DontPushOutWhispersOfFriendsHoweverLongTheyHavePlayed) {
  std::vector<std::unique_ptr<TestClient>> old;
  for (int i = 0; i < 12; ++i) old.push_back(crowd.next());
  for (const auto& client : old) client->request("test.grow");
  test.now += days(1);
  EXPECT_EQ(send(friendly, 3, "好人"), 0);
  for (int i = 0; i < 8; ++i, test.now += 4) {
    for (const auto& client : old) send(*client, 3, "好人");
  }
  EXPECT_THAT(victim.request("chat.open").dump(), testing::HasSubstr("朋友"));
}

TEST_F(Neighbours, DontPushOutLettersOfFriends) {
  const auto write = [&](TestClient& from) {
    return TestClient::code(from.request("mail.write", R"("to":"好人","text":"你好")"));
  };
  EXPECT_EQ(write(friendly), 0);
  for (int written = 0; written < 2 * mostPlayerMails; test.now += minutes(10)) {
    const auto client = crowd.next();
    while (write(*client) == 0) ++written;
  }
  const std::string state =
      victim.request("state.refresh", R"("whole":true)")["state"]["mailbox"].dump();
  EXPECT_THAT(state, testing::HasSubstr("朋友"));
}

TEST_F(Neighbours, DontPushOutReviewsOfOthersOrLiftTheirOwn) {
  const auto review = [](TestClient& writer) {
    return writer.request("review.write", R"("tank":18,"text":"不错")");
  };
  std::vector<Review> reviews;
  Fields::read(review(friendly)["reviews"], reviews);
  const std::string first = "\"review\":" + std::to_string(reviews.at(0).id);
  int written = 0, liked = 0;
  for (int i = 0; i < 30; ++i) {
    const auto client = crowd.next();
    written += TestClient::code(review(*client)) == 0;
    liked += TestClient::code(client->request("review.like", first)) == 0;
  }
  EXPECT_EQ(written, 5);
  EXPECT_EQ(liked, 5);
  EXPECT_EQ(TestClient::code(review(victim)), 0);
  EXPECT_EQ(TestClient::code(victim.request("review.like", first)), 0);
}

TEST_F(Neighbours, DontPushOutApplicationsToALegionOrTheNewsOfOthers) {
  for (TestClient* player : {&friendly, &victim}) player->request("test.grow");
  EXPECT_EQ(TestClient::code(victim.request("legion.found", R"("name":"铁壁先锋")")), 0);
  EXPECT_EQ(TestClient::code(victim.request("legion.set_open", R"("open":false)")), 0);
  const auto number = [](int64_t id) { return std::to_string(id); };
  const std::string legion =
      "\"legion\":" + number(int64_t(victim.player.get<Membership>().legion));
  const std::string opponent = "\"player\":" + number(int64_t(victim.player.get<Commander>().id));
  EXPECT_EQ(TestClient::code(friendly.request("legion.apply", legion)), 0);
  int applied = 0;
  for (int i = 0; i < 60; ++i) {
    const auto client = crowd.next();
    client->request("test.grow");
    applied += TestClient::code(client->request("legion.apply", legion)) == 0;
    EXPECT_EQ(TestClient::code(client->request("drill.start", opponent)), 0);
  }
  EXPECT_EQ(applied, 20);
  std::vector<LegionPerson> people;
  Fields::read(victim.request("legion.applicants")["applicants"], people);
  EXPECT_EQ(std::ranges::count(people, "朋友", &LegionPerson::name), 1);
  victim.request("state.refresh", R"("whole":true)");
  const auto& news = victim.player.get<Notices>().unseen;
  EXPECT_EQ(std::ranges::count_if(
                news, [](auto& notice) { return notice.second.kind == NoticeKind::Fight; }),
            5);
}

TEST_F(Neighbours, DontUseUpACodeForAll) {
  const Within folder(test.folder);
  std::ofstream(test.folder / "gift_codes.txt") << "PUBLIC1 40 - 1:100\n";
  const auto redeem = [](TestClient& client) {
    return TestClient::code(client.request("gift_code.redeem", R"("code":"public1")"));
  };
  test.restart();
  int redeemed = 0;
  for (int i = 0; i < 40; ++i) redeemed += redeem(*crowd.next()) == 0;
  EXPECT_EQ(redeemed, 10);
  EXPECT_EQ(redeem(*crowd.next()), codeOf(codeUsedUpNear));
  TestClient other(test, secret(3000), "far");
  other.play("别人");
  EXPECT_EQ(redeem(other), 0);
}

TEST_F(Neighbours, DontLearnQuicklyWhichAccountsThereAre) {
  const std::string account = R"("name":"general","password":"secret","token":")" + secret(1) + '"';
  EXPECT_EQ(TestClient::code(friendly.request("account.register", account)), 0);
  int told = 0;
  TestClient client(test, secret(1), "near");
  while (TestClient::code(client.request("account.register", account)) == codeOf(accountNameTaken))
    ++told;
  EXPECT_LE(told, 100);
}

TEST(RateLimits, HoldForTheNetworksOfIpv6AsWell) {
  RateLimits limits;
  int allowed = 0;
  for (int i = 0; i < 256; ++i) {
    const Origin origin = originOf("2001:db8:1:" + std::string(i < 128 ? "1" : "2") + "0::5");
    if (!limits.allows("try", origin, 10, 0)) continue;
    limits.add("try", origin, 0);
    ++allowed;
  }
  EXPECT_EQ(allowed, 20) << "two addresses";
  for (int i = 0; i < 256; ++i) {
    const Origin origin = originOf("2001:db8:2:1" + std::to_string(10 + i % 90) + "::5");
    if (!limits.allows("try", origin, 10, 0)) continue;
    limits.add("try", origin, 0);
    ++allowed;
  }
  EXPECT_EQ(allowed, 20 + 10 * aroundTimes) << "many of one network";
}

TEST_F(Neighbours, CantPassForOthers) {
  const auto play = [&](int number, const std::string& name) {
    TestClient client(test, secret(number), "near");
    return TestClient::code(client.play(name));
  };
  EXPECT_EQ(play(1, "好人"), codeOf(roleNameTaken));
  EXPECT_EQ(play(2, "好亻"), 0);
  EXPECT_EQ(play(3, "好\u034f人"), codeOf(badRoleName));
  EXPECT_EQ(play(4, "好入"), codeOf(roleNameTaken));
  EXPECT_EQ(play(5, "老兵杜瓦尔"), codeOf(roleNameTaken)) << "who writes for headquarters";
  int number = 10;
  for (const char* sender : {"盟军司令官", "盟军总司令官", "霍兰德", "霍兰德司令", "押运官"})
    EXPECT_EQ(play(++number, sender), codeOf(roleNameTaken)) << sender;
  // Also for those whose names are older than such comparisons.
  victim.request("test.forget_looks");
  test.restart();
  EXPECT_EQ(play(6, "好入"), codeOf(roleNameTaken));
}

TEST_F(Neighbours, FindNobodyByANameThatCantBe) {
  for (const char* request : {"chat.meet", "mail.write"}) {
    const Json answer = victim.request(request, R"("to":"a\u0000b","text":"你好")");
    EXPECT_EQ(TestClient::code(answer), codeOf(unknownPlayer)) << request;
  }
}

TEST(Logs, TellTheTimeAndDontFillTheDisk) {
  std::ostringstream out;
  Log log(out);
  constexpr Time start = 1'700'000'000;
  for (int i = 0; i < 100'000; ++i)
    log.write("Fault\nof " + std::string(9000, 'x'), start + i % 600);
  EXPECT_LT(out.str().size(), 100'000u);
  EXPECT_THAT(out.str(), testing::MatchesRegex("2023-11-1. [0-9:]+ Fault of x.*"));
  log.write("the next", start + 600);
  EXPECT_THAT(out.str(), testing::HasSubstr(" 99900 lines were left out\n"));
  EXPECT_THAT(out.str(), testing::EndsWith(" the next\n"));
}

}  // namespace
