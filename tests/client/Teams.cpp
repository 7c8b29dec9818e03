#include "NetworkServer.h"
#include "rules/Holdings.h"
#include "rules/modes/GroupBattle.h"
#include "server/Request.h"

namespace {

const Feature help{{"test.team", [](Request& request) -> Outcome {
                      request.player().edit<Commander>().level = 60;
                      auto& garage = request.player().edit<Garage>();
                      garage.tanks[TankId{47}] = {.level = 300};
                      garage.formation = {TankId{47}};
                      return done;
                    }}};

// A player in a team that gathers.
struct Mate {
  Mate(NetworkServer& server, const std::string& name)
      : requests(server.connect(), [] { return TestServer::firstTime; }) {
    requests.tell("account.create_guest", {{"token", std::string(32, 't') + name}});
    requests.tell("district.enter", {{"district", 1}});
    requests.tell("role.create", {{"name", name}, {"head", 3}});
    requests.tell("test.team");
    requests.tell("group.join", {{"scene", 1}});
    finish(requests);
  }
  Requests requests;
};

TEST(Teams, TellTheirMembersOfTheFightWhoThenTakeItsResult) {
  NetworkServer server;
  Mate leader(server, "林雪"), mate(server, "哈里斯");
  int fought = 0;
  const auto told = mate.requests.onPush<int>("group.fought", [&](int scene) { fought = scene; });
  leader.requests.tell("group.start");
  finish(leader.requests);
  for (int i = 0; i < 2000 && !fought; ++i) {
    mate.requests.poll();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  EXPECT_EQ(fought, 1);

  GroupResult result;
  AwardList awards;
  const auto taking = mate.requests.sendQuietly("group.wait", {}, [&](const Reply& reply) {
    result = reply.get<GroupResult>("result");
    awards = reply.awards();
  });
  finish(mate.requests);
  EXPECT_EQ(result.scene, 1);
  EXPECT_GE(result.passed, 2);
  EXPECT_FALSE(awards.empty());
}

}  // namespace
