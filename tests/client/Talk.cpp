#include <gmock/gmock.h>

#include "NetworkServer.h"
#include "rules/Notice.h"
#include "rules/campaign/Guide.h"
#include "rules/talk/Profile.h"
#include "server/Mail.h"
#include "server/legion/Legion.h"
#include "server/talk/Chat.h"

namespace {

const Feature helpers{
    {"test.post",
     [](Request& request) {
       post(request, request.playerId(), 6003, {"12"}, {{20, AwardType::Diamond, 0}});
       return Outcome{};
     }},
    {"test.unite", [](Request& request) {
       const LegionId legion = foundLegion(request, "铁壁", 1);
       enroll(request, legion, request.playerId(), legionCommander);
       enroll(request, legion, request.arg<PlayerId>("with"), privatePost);
       return Outcome{};
     }}};

// A player on the network.
class Client {
 public:
  Client(NetworkServer& server, const std::string& name)
      : requests(server.connect(), [] { return TestServer::firstTime; }) {
    ask("account.create_guest", {{"token", std::string(32, 't') + name}});
    ask("district.enter", {{"district", 1}});
    ask("role.create", {{"name", name}, {"head", 3}});
    for (int step = 0; step <= Guide::firstTanks; ++step)
      ask("guide.finish_step", {{"step", step}});
    id = requests.user().commander().id;
  }

  // The code of the answer.
  int ask(
      const std::string& name, Requests::Arguments arguments = {},
      Requests::Done done = [](const Reply&) {}) {
    int code = 0;
    const auto reply = requests.send(name, arguments, std::move(done),
                                     [&](Refusal refusal) { code = codeOf(refusal); });
    finish(requests);
    return code;
  }
  // Waits for a message that the server sends by itself.
  void hear(size_t count) {
    for (int i = 0; i < 2000 && heard.size() < count; ++i) {
      requests.poll();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    ASSERT_EQ(heard.size(), count);
  }
  int64_t diamonds() const {
    return const_cast<Requests&>(requests).user().amount(AwardType::Diamond);
  }
  const Player& player() { return requests.user().player(); }

  Requests requests;
  PlayerId id{};
  std::vector<ChatLine> heard;

 private:
  Subscription lines_ = requests.onPush<ChatLine>(
      "chat.line", [this](const ChatLine& line) { heard.push_back(line); });
};

TEST(Talk, TwoTalkWriteFightAndBlockWhileAThirdMayNotListen) {
  NetworkServer server;
  Client lin(server, "林雪"), hart(server, "哈里斯"), spy(server, "陌生人");

  // The world hears what one says to all, only the partner what is said to them.
  EXPECT_EQ(lin.ask("chat.send", {{"channel", 1}, {"text", " 大家\u202e好&#1\n"}}), 0);
  EXPECT_EQ(lin.ask("chat.send", {{"channel", 3}, {"text", "晚上集合"}, {"to", "哈里斯"}}), 0);
  hart.hear(2);
  spy.hear(1);
  EXPECT_EQ(hart.heard[0].text, "大家好&#1");
  EXPECT_EQ(hart.heard[1].from.id, lin.id);
  std::vector<ChatLine> kept;
  const auto take = [&](const Reply& reply) { kept = reply.get<std::vector<ChatLine>>("lines"); };
  EXPECT_EQ(spy.ask("chat.open", {}, take), 0);
  EXPECT_EQ(kept.size(), 1u);
  EXPECT_EQ(hart.ask("chat.open", {}, take), 0);
  EXPECT_EQ(kept.size(), 2u);

  // A letter, and the game's own with an attachment.
  EXPECT_EQ(hart.ask("mail.write", {{"to", "林雪"}, {"text", "第一行\n第二行"}}), 0);
  EXPECT_EQ(lin.ask("test.post"), 0);
  const auto& mails = lin.player().get<Mailbox>().mails;
  ASSERT_EQ(mails.size(), 2u);
  EXPECT_EQ(mails.at(MailId{1}).sender, hart.id);
  EXPECT_EQ(mails.at(MailId{1}).ownBody, "第一行\n第二行");
  EXPECT_EQ(spy.ask("mail.collect", {{"mail", 2}}), codeOf(mailGone));
  const int64_t before = lin.diamonds();
  EXPECT_EQ(lin.ask("mail.collect", {{"mail", 2}}), 0);
  EXPECT_EQ(lin.ask("mail.collect", {{"mail", 2}}), codeOf(nothingToCollect));
  EXPECT_EQ(lin.diamonds(), before + 20);

  // A profile shows the formation, and nothing of what isn't on its pages.
  std::string shown;
  const auto look = [&](const Reply& reply) {
    Fields::append(shown, reply.get<Profile>("profile"));
    EXPECT_EQ(reply.get<Profile>("profile").tanks.size(), 3u);
  };
  EXPECT_EQ(lin.ask("profile.view", {{"player", hart.id}}, look), 0);
  EXPECT_THAT(shown, testing::Not(testing::HasSubstr("resources")));

  // A drill, which its opponent learns of and everybody can watch.
  int64_t fight = 0;
  EXPECT_EQ(lin.ask("drill.start", {{"player", hart.id}},
                    [&](const Reply& reply) { fight = reply.get<int64_t>("fightId"); }),
            0);
  EXPECT_EQ(hart.ask("state.refresh"), 0);
  EXPECT_EQ(hart.player().get<Notices>().unseen.size(), 1u);
  EXPECT_EQ(lin.ask("fight.share", {{"fight", fight}}), 0);
  hart.hear(3);
  EXPECT_EQ(hart.heard[2].parameters[0], "林雪");
  EXPECT_EQ(spy.ask("fight.watch", {{"fight", hart.heard[2].fight}}), 0);
  EXPECT_NE(spy.ask("fight.share", {{"fight", fight}}), 0);  // another player's

  // A legion's channel is its members' alone.
  EXPECT_EQ(lin.ask("test.unite", {{"with", hart.id}}), 0);
  EXPECT_EQ(hart.ask("chat.send", {{"channel", 2}, {"text", "集合"}}), 0);
  lin.hear(4);
  EXPECT_EQ(lin.heard[3].from.legion, "铁壁");
  EXPECT_EQ(spy.ask("chat.open", {}, take), 0);
  EXPECT_EQ(kept.size(), 2u);

  // A blocked player can neither talk nor write; once unblocked, both.
  EXPECT_EQ(lin.ask("blacklist.add", {{"player", spy.id}}), 0);
  EXPECT_EQ(spy.ask("chat.send", {{"channel", 3}, {"text", "在吗"}, {"to", "林雪"}}),
            codeOf(blockedByThem));
  EXPECT_EQ(spy.ask("mail.write", {{"to", "林雪"}, {"text", "在吗"}}), codeOf(blockedByThem));
  EXPECT_EQ(lin.ask("mail.write", {{"to", "陌生人"}, {"text", "走开"}}), codeOf(blockedByYou));
  EXPECT_EQ(lin.ask("blacklist.remove", {{"player", spy.id}}), 0);
  EXPECT_EQ(spy.ask("mail.write", {{"to", "林雪"}, {"text", "在吗"}}), 0);
}

TEST(Talk, FindsAPartnerWhoseNameIsWrittenInOtherCase) {
  NetworkServer server;
  Client axel(server, "Axel"), carla(server, "Carla-雪");
  const auto say = [&](const char* to) {
    return axel.ask("chat.send", {{"channel", 3}, {"text", "在吗"}, {"to", to}});
  };
  EXPECT_EQ(say("carla-雪"), 0);
  carla.hear(1);
  EXPECT_EQ(carla.heard[0].to.name, "Carla-雪");
  EXPECT_EQ(say("CARLA-雪"), 0);
  EXPECT_EQ(say("carla"), codeOf(unknownPlayer));
}

TEST(Talk, IsBoundedAndSlowedDown) {
  NetworkServer server;
  Client client(server, "话痨");
  const auto say = [&](const std::string& text) {
    return client.ask("chat.send", {{"channel", 1}, {"text", text}});
  };
  EXPECT_EQ(say(" \u200b "), codeOf(nothingSaid));
  std::string sixty;
  for (int i = 0; i < 60; ++i) sixty += "好";
  EXPECT_EQ(say(sixty + "好"), codeOf(saidTooMuch));
  EXPECT_EQ(client.ask("chat.send", {{"channel", 2}, {"text", "在吗"}}), codeOf(noLegion));
  EXPECT_EQ(client.ask("chat.send", {{"channel", 3}, {"text", "在吗"}, {"to", "话痨"}}),
            codeOf(isYourself));
  EXPECT_EQ(client.ask("chat.send", {{"channel", 4}, {"text", "在吗"}}), codeOf(notUnderstood));
  for (int i = 0; i < 5; ++i) EXPECT_EQ(say(sixty), 0);
  EXPECT_EQ(say("还有"), codeOf(tooOften));
}

}  // namespace
