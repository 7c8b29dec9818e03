#include "server/Mail.h"

#include <gmock/gmock.h>

#include "TestServer.h"

namespace {

const Feature letters{{"test.mail",
                       [](Request& request) {
                         const int count = request.arg<int>("count", 1);
                         for (int i = 0; i < count; ++i) {
                           post(request, request.playerId(), 6003, {"12"},
                                {{request.arg<int64_t>("diamonds"), AwardType::Diamond, 0}});
                         }
                         return Outcome{};
                       }},
                      {"test.letter",
                       [](Request& request) {
                         deliver(request, request.playerId(),
                                 {.sender = PlayerId{7}, .senderName = "林雪", .ownBody = "你好"});
                         return Outcome{};
                       }},
                      {"test.notice", [](Request& request) {
                         post(request, request.playerId(), 6209, {"林雪", "12"}, {});
                         auto& mails = request.player().edit<Mailbox>().mails;
                         mails.rbegin()->second.time -= days(request.arg<int>("age", 0));
                         return Outcome{};
                       }}};

class Mails : public testing::Test {
 protected:
  Mails() { client.play(); }
  int request(const char* name, const std::string& arguments = "") {
    return TestClient::code(client.request(name, arguments));
  }
  int64_t diamonds() const { return amountOf(player, AwardType::Diamond, test.now); }
  size_t count() const { return player.get<Mailbox>().mails.size(); }

  TestServer test;
  TestClient client{test};
  const Player& player = client.player;
};

TEST_F(Mails, AnAttachmentIsCreditedOnceWhateverBecomesOfItsMail) {
  for (int i = 0; i < 4; ++i) request("test.mail", R"("diamonds":10)");
  EXPECT_EQ(unreadMails(player, test.now), 4);
  EXPECT_EQ(request("mail.collect", R"("mail":1)"), 0);
  EXPECT_EQ(request("mail.collect", R"("mail":1)"), 2102);
  EXPECT_EQ(diamonds(), 10);
  EXPECT_EQ(request("mail.delete", R"("mail":1)"), 0);
  EXPECT_EQ(request("mail.delete", R"("mail":1)"), 2107);
  EXPECT_EQ(diamonds(), 10);
  EXPECT_EQ(request("mail.delete", R"("mail":2)"), 0);  // with what it held
  EXPECT_EQ(diamonds(), 20);
  EXPECT_EQ(request("mail.collect_all"), 0);
  EXPECT_EQ(request("mail.collect_all"), 2102);
  EXPECT_EQ(diamonds(), 40);
  EXPECT_EQ(unreadMails(player, test.now), 0);
}

TEST_F(Mails, CollectingAllLeavesNothingUnreadButLetters) {
  request("test.mail", R"("diamonds":10)");
  request("test.notice");
  request("test.letter");
  EXPECT_EQ(request("mail.collect_all"), 0);
  EXPECT_EQ(unreadMails(player, test.now), 1);
  EXPECT_TRUE(isUnread(player.get<Mailbox>().mails.at(MailId{3}), test.now));
  EXPECT_EQ(request("mail.collect_all"), 2102);
}

TEST_F(Mails, ANoticeStaysNewsForAWeekAfterItsPlayerHasComeBack) {
  request("test.notice");
  test.now += days(12);
  request("state.refresh");
  const Mail& notice = player.get<Mailbox>().mails.at(MailId{1});
  EXPECT_TRUE(isUnread(notice, test.now));
  EXPECT_FALSE(isUnread(notice, test.now + days(7)));
}

TEST_F(Mails, AnOldNoticeOfAnEarlierVersionIsNoNewsAgain) {
  request("test.notice", R"("age":12)");
  request("state.refresh");
  EXPECT_EQ(unreadMails(player, test.now), 0);
}

TEST_F(Mails, WhatMakesRoomOrGrowsOldLosesNothing) {
  for (const std::string gift : {"login_gift", "open_server_gift"}) {  // or they would come by mail
    request("award.claim", "\"ladder\":\"" + gift + "\",\"row\":1");
  }
  request("task.claim", R"("family":1,"task":1)");
  request("mail.collect_all");
  const int64_t before = diamonds();
  request("test.mail", R"("diamonds":7)");
  request("test.mail", R"("diamonds":1,"count":200)");
  const auto told = [&] {  // the newest mail lists what came unasked
    const Mail& mail = player.get<Mailbox>().mails.rbegin()->second;
    return mail.collected && mail.awards.size() == 1 ? mail.awards[0].num : 0;
  };
  EXPECT_EQ(count(), 200u);
  EXPECT_EQ(diamonds(), before + 8);
  EXPECT_EQ(told(), 8);
  test.now += days(30) - 1;
  request("mail.read", R"("mail":3)");
  EXPECT_EQ(count(), 200u);
  test.now += 1;
  EXPECT_EQ(request("mail.read", R"("mail":3)"), 2101);
  request("state.refresh");
  EXPECT_EQ(count(), 1u);
  EXPECT_EQ(told(), 199);
  EXPECT_EQ(diamonds(), before + 207);
}

TEST_F(Mails, TheTextComesFromTheTemplateAndItsParameters) {
  const Mail mail{.body = 6034, .parameters = {"决赛", "3"}};
  EXPECT_EQ(titleOf(shippedTables(), mail), "军团战决赛排名奖励");
  EXPECT_THAT(bodyOf(shippedTables(), mail), testing::HasSubstr("军团决赛中所向披靡，荣获第3名"));
}

}  // namespace
