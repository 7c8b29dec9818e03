#include "server/legion/Legion.h"

#include <gtest/gtest.h>

#include <set>

#include "TestServer.h"
#include "rules/Holdings.h"
#include "rules/Mail.h"
#include "rules/Notice.h"
#include "rules/battle/FightRecord.h"
#include "rules/legion/LegionEscort.h"
#include "rules/legion/LegionWar.h"
#include "server/ComputerCommanders.h"
#include "server/storage/Storage.h"
#include "tests/server/Acts.h"

namespace {

const Feature help{{"test.legion",
                    [](Request& request) -> Outcome {
                      auto& commander = request.player().edit<Commander>();
                      commander.level = 50;
                      commander.resources[AwardType::Diamond] =
                          commander.resources[AwardType::Silver] = 100'000'000;
                      auto& garage = request.player().edit<Garage>();
                      garage.tanks[TankId{47}] = {.level = request.arg<int>("strength", 100)};
                      garage.formation = {TankId{47}};
                      request.answer("player", request.playerId());
                      return done;
                    }},
                   {"test.legion_exp",
                    [](Request& request) -> Outcome {
                      const LegionId id = request.player().get<Membership>().legion;
                      addLegionExp(request, id, request.arg<int64_t>("exp"), request.playerId());
                      return done;
                    }},
                   {"test.fill_legion",
                    [](Request& request) -> Outcome {
                      const LegionId id = request.player().get<Membership>().legion;
                      for (const PlayerId next : computerCommanders(request)) {
                        if (legionState(request, id).members.size() >= mostMembers) break;
                        if (!legionOf(request, next)) enroll(request, id, next, privatePost);
                      }
                      return done;
                    }},
                   {"test.come_from_earlier_version",
                    [](Request& request) -> Outcome {
                      const LegionId id = request.player().get<Membership>().legion;
                      for (auto& [player, member] : editLegion(request, id).members)
                        member.seen = 0;
                      return done;
                    }},
                   {"test.act",
                    [](Request& request) -> Outcome {
                      announceMany(request, request.arg<Act>("act"), request.arg<int64_t>("count"));
                      return done;
                    }},
                   {"test.holds", [](Request& request) -> Outcome {
                      const Player& player = request.player();
                      const auto of = [&](AwardType type) {
                        return amountOf(player, type, request.now());
                      };
                      request.answer("silver", of(AwardType::Silver));
                      request.answer("diamonds", of(AwardType::Diamond));
                      request.answer("contribution", of(AwardType::Contribution));
                      request.answer("member", player.get<Membership>());
                      request.answer("mails", player.get<Mailbox>());
                      request.answer("escort", player.get<Escort>());
                      request.answer("notices", player.get<Notices>());
                      return done;
                    }}};

// Counts the hours of each legion. One of them can't live through the third.
struct HoursLived {
  static constexpr const char* section = "test";
  int count = 0;
  void fields(auto& f) { f("count", count); }
};
LegionId unfortunate{};
const LegionLife counting{{.hour = [](Request& request, LegionId id, Time) {
  if (++editLegion<HoursLived>(request, id).count == 3 && id == unfortunate) {
    throw std::logic_error("a test of what comes after a fault");
  }
}}};
const Feature hoursLived{{"test.hours", [](Request& request) -> Outcome {
                            const auto id = request.arg<LegionId>("legion");
                            request.answer("hours", legionState<HoursLived>(request, id).count);
                            return done;
                          }}};

struct Holds {
  int64_t silver, diamonds, contribution;
  Membership member;
  Mailbox mails;
  Escort escort;
  Notices notices;
};

class Member : public TestClient {
 public:
  Member(TestServer& test, const std::string& name) : TestClient(test, std::string(32, name[0])) {
    play(name);
    id = request("test.legion")["player"].integer();
  }
  // After a restart of the server, by the first letter of the name.
  Member(TestServer& test, char name) : TestClient(test, std::string(32, name)) { lastId = 1000; }
  int ask(const std::string& what, const std::string& arguments = "") {
    return code(request(what, arguments));
  }
  static std::string arg(const char* name, int64_t value) {
    return std::string("\"") + name + "\":" + std::to_string(value);
  }
  Holds holds() {
    const Json answer = request("test.holds");
    Holds holds{answer["silver"].integer(),
                answer["diamonds"].integer(),
                answer["contribution"].integer(),
                {},
                {},
                {},
                {}};
    Fields::read(answer["member"], holds.member);
    Fields::read(answer["mails"], holds.mails);
    Fields::read(answer["escort"], holds.escort);
    Fields::read(answer["notices"], holds.notices);
    return holds;
  }
  LegionState state() {
    LegionState state;
    Fields::read(request("legion.view")["legion"], state);
    return state;
  }
  int64_t legion() { return static_cast<int64_t>(holds().member.legion); }
  int64_t id = 0;
};

constexpr Time aMonday = TestServer::firstTime / days(7) * days(7) + days(11) + hours(1);

struct LegionTest : testing::Test {
  LegionTest() { test.now = aMonday; }
  void found(Member& founder, const std::string& name = "铁壁先锋", int64_t exp = 70'000) {
    ASSERT_EQ(founder.ask("legion.found", R"("name":")" + name + '"'), 0);
    ASSERT_EQ(founder.ask("test.legion_exp", Member::arg("exp", exp)), 0);  // level 21
  }
  void join(Member& member, Member& founder) {
    ASSERT_EQ(member.ask("legion.apply", Member::arg("legion", founder.legion())), 0);
  }
  // Technology books among what the legion has earned the member.
  static int64_t booksEarned(Member& member) {
    int64_t books = 0;
    for (const LegionGain& gain : member.holds().member.gains) {
      for (const AwardEntry& award : gain.awards) {
        if (award.type == AwardType::TechBook) books += award.num;
      }
    }
    return books;
  }
  TestServer test;
  Member anna{test, "anna"}, boris{test, "boris"};
};

TEST_F(LegionTest, AnHourThatFailsHoldsUpNoOtherLegion) {
  found(anna);
  found(boris, "另一军团");
  const int64_t first = anna.legion(), second = boris.legion();
  const auto hoursOf = [&](int64_t legion) {
    return boris.request("test.hours", Member::arg("legion", legion))["hours"].integer();
  };
  const Time midnight = startOfDay(dayOf(test.now) + 1);
  const int64_t all = (midnight - test.now / hours(1) * hours(1)) / hours(1);
  unfortunate = LegionId{first};
  test.now = midnight;
  test.server->tick();
  unfortunate = LegionId{};
  EXPECT_EQ(hoursOf(first), 2);
  EXPECT_EQ(hoursOf(second), all);
}

TEST_F(LegionTest, IsFoundedOnceAndJoinedByOthers) {
  const int64_t before = anna.holds().diamonds;
  found(anna);
  EXPECT_EQ(anna.holds().diamonds, before - foundingPrice);
  EXPECT_EQ(anna.ask("legion.found", R"("name":"another")"), codeOf(alreadyInLegion));
  EXPECT_EQ(boris.ask("legion.found", R"("name":"铁壁先锋")"), codeOf(legionNameTaken));
  EXPECT_EQ(boris.ask("legion.found", R"("name":"a'; b")"), codeOf(badLegionName));
  EXPECT_EQ(anna.state().news.back().text, "anna创建了军团");

  // With reviewed applications.
  ASSERT_EQ(anna.ask("legion.set_open", R"("open":false)"), 0);
  join(boris, anna);
  EXPECT_EQ(boris.legion(), 0);
  EXPECT_EQ(anna.holds().member.applicants, 1);
  ASSERT_EQ(anna.ask("legion.review", Member::arg("player", boris.id) + R"(,"accept":true)"), 0);
  EXPECT_EQ(boris.legion(), anna.legion());
  EXPECT_EQ(anna.holds().member.applicants, 0);
  EXPECT_EQ(boris.ask("legion.announce", R"("text":"hello")"), codeOf(notAllowedInLegion));
  EXPECT_GT(anna.state().card.members, 2);  // computer commanders are there too
  test.now += days(1);
  EXPECT_EQ(anna.holds().member.applicants, 0);  // friends are left among themselves
  ASSERT_EQ(anna.ask("legion.set_open", R"("open":true)"), 0);
  test.now += days(1);
  EXPECT_GT(anna.state().card.members, 8);
}

TEST_F(LegionTest, TellsOpenScreensWhatOthersDo) {
  found(anna);
  const auto heard = [](Member& member) {
    const auto pushes = std::exchange(member.pushes, {});
    return std::count_if(pushes.begin(), pushes.end(),
                         [](const Json& push) { return push["do"].text() == "group.changed"; });
  };
  heard(anna);
  join(boris, anna);
  EXPECT_EQ(heard(anna), 1);
  boris.state();  // a look changes nothing
  EXPECT_EQ(heard(anna), 0);
  EXPECT_EQ(boris.ask("legion.harvest", Member::arg("kind", 1)), 0);
  EXPECT_EQ(heard(anna), 1);
  EXPECT_EQ(heard(boris), 0);
  EXPECT_EQ(anna.ask("legion.dismiss", Member::arg("player", boris.id)), 0);
  EXPECT_EQ(heard(boris), 1);
}

TEST_F(LegionTest, AConvoyKeepsItsGoodsOnTheRoad) {
  found(anna);
  anna.request("escort.view");
  const int goods = anna.holds().escort.goods;
  ASSERT_EQ(anna.ask("escort.start"), 0);
  EXPECT_EQ(anna.holds().escort.goods, goods);
}

TEST_F(LegionTest, NobodyPaysForADrawThatBringsOnlyWorseGoods) {
  found(anna);
  anna.request("escort.view");
  int draws = 0;
  while (anna.ask("escort.load") == 0) ASSERT_LT(++draws, 1000);
  const int64_t left = anna.holds().diamonds;
  EXPECT_GE(left, newGoodsPrice);
  EXPECT_EQ(anna.ask("escort.load"), codeOf(bestGoodsLoaded));
  EXPECT_EQ(anna.holds().diamonds, left);
  ASSERT_EQ(anna.ask("escort.load", R"("best":true)"), 0);
  EXPECT_EQ(anna.holds().escort.goods, bestGoods(shippedTables()).id);
}

TEST_F(LegionTest, ARobberMeetsAConvoyOnlyOnce) {
  found(anna);
  found(boris, "另一军团");
  anna.request("test.legion", Member::arg("strength", 1));
  boris.request("test.legion", Member::arg("strength", 300));
  ASSERT_EQ(anna.ask("escort.start"), 0);
  EXPECT_EQ(boris.ask("escort.rob", Member::arg("owner", anna.id) + R"(,"power":1)"),
            codeOf(enemyStronger));
  EXPECT_EQ(boris.ask("escort.rob", Member::arg("owner", anna.id)), 0);
  const Escort robbed = anna.holds().escort;
  EXPECT_EQ(robbed.lost, lootOf(robbed.silver));
  EXPECT_EQ(boris.ask("escort.rob", Member::arg("owner", anna.id)), codeOf(convoyGone));
  test.now += escortTime;
  ASSERT_EQ(anna.ask("escort.start"), 0);
  const std::string shown =
      Member::arg("owner", anna.id) + "," + Member::arg("arrival", robbed.arrival);
  EXPECT_EQ(boris.ask("escort.rob", shown), codeOf(convoyGone));  // it has another guard and load
  EXPECT_EQ(boris.ask("escort.rob", Member::arg("owner", anna.id)), 0);
}

// Others that set out push it off the list, but not off the road.
TEST_F(LegionTest, AConvoyIsRobbedThoughOthersHaveSetOutSince) {
  found(anna);
  found(boris, "另一军团");
  std::vector<std::unique_ptr<Member>> drivers;
  for (const char* name : {"clara", "dora", "emil", "fred", "gina", "hans", "ida"}) {
    drivers.push_back(std::make_unique<Member>(test, name));
    join(*drivers.back(), anna);
    ASSERT_EQ(drivers.back()->ask("escort.start"), 0);
  }
  std::vector<Convoy> shown;
  Fields::read(boris.request("escort.view")["convoys"], shown);
  const auto hidden = std::ranges::find_if(drivers, [&](const auto& driver) {
    return std::ranges::find(shown, PlayerId{driver->id}, &Convoy::owner) == shown.end();
  });
  ASSERT_NE(hidden, drivers.end());
  EXPECT_EQ(boris.ask("escort.rob", Member::arg("owner", (*hidden)->id)), 0);
}

TEST_F(LegionTest, ComputerCommandersTakeANoForAnAnswer) {
  found(anna);
  const auto members = [&] {
    std::vector<LegionPerson> all;
    Fields::read(anna.request("legion.members")["members"], all);
    std::set<PlayerId> ids;
    for (const LegionPerson& member : all) ids.insert(member.id);
    return ids;
  };
  std::set<PlayerId> dismissed = members();
  dismissed.erase(PlayerId{anna.id});
  ASSERT_FALSE(dismissed.empty());
  for (const PlayerId id : dismissed)
    ASSERT_EQ(anna.ask("legion.dismiss", Member::arg("player", int64_t(id))), 0);
  test.now += days(3);
  const std::set<PlayerId> now = members();
  EXPECT_EQ(now.size(), 18u);  // others have come, as many as the game's own legions have
  for (const PlayerId id : dismissed) EXPECT_FALSE(now.contains(id));
}

TEST_F(LegionTest, ComputerCommandersWhoHaveJoinedAnotherWaitNoMore) {
  found(anna);
  found(boris, "另一军团");
  const auto waiting = [](Member& officer) {
    std::vector<LegionPerson> all;
    Fields::read(officer.request("legion.applicants")["applicants"], all);
    std::set<int64_t> ids;
    for (const LegionPerson& person : all) ids.insert(int64_t(person.id));
    return ids;
  };
  for (Member* founder : {&anna, &boris})
    ASSERT_EQ(founder->ask("legion.set_open", R"("open":false)"), 0);
  test.now += hours(9);
  const std::set<int64_t> first = waiting(anna), second = waiting(boris);
  const auto both = std::ranges::find_if(first, [&](int64_t id) { return second.contains(id); });
  ASSERT_NE(both, first.end());
  const std::string accept = Member::arg("player", *both) + R"(,"accept":true)";
  ASSERT_EQ(anna.ask("legion.review", accept), 0);
  EXPECT_EQ(boris.ask("legion.review", accept), codeOf(applicantGone));
  EXPECT_EQ(boris.holds().member.applicants, std::ssize(second) - 1);  // no red dot for nobody
  EXPECT_FALSE(waiting(boris).contains(*both));
}

TEST_F(LegionTest, ComputerCommandersHaveOnesToJoin) {
  std::vector<LegionCard> legions;
  Fields::read(anna.request("legion.list")["legions"], legions);
  ASSERT_EQ(legions.size(), 5);
  EXPECT_GE(legions[0].members, 10);
  ASSERT_EQ(anna.ask("legion.apply", Member::arg("legion", int64_t(legions[0].id))), 0);
  EXPECT_EQ(anna.holds().member.post, privatePost);
  const int64_t exp = anna.state().card.exp;
  test.now += days(7);
  const int64_t grown = anna.state().card.exp - exp;
  EXPECT_GT(grown, 4'000);  // as a legion of people would
  EXPECT_LT(grown, 14'000);
}

TEST_F(LegionTest, ComputerOfficersAdmitWhoWaitsForHours) {
  found(anna);
  std::vector<LegionPerson> members;
  Fields::read(anna.request("legion.members")["members"], members);
  const std::string computer = Member::arg("player", int64_t(members.back().id));
  ASSERT_EQ(anna.ask("legion.appoint", computer + ",\"post\":2"), 0);
  ASSERT_EQ(anna.ask("legion.set_open", R"("open":false)"), 0);
  join(boris, anna);
  EXPECT_EQ(boris.ask("legion.list"), 0);
  EXPECT_EQ(boris.legion(), 0);
  test.now += hours(3);
  EXPECT_EQ(boris.ask("legion.list"), 0);
  EXPECT_EQ(boris.legion(), anna.legion());
}

// A few at once, the longest waiting first. Nobody has to wait for the others who looks for it.
TEST_F(LegionTest, TakesInManyWhoWaitedWhenItOpens) {
  found(anna);
  ASSERT_EQ(anna.ask("legion.set_open", R"("open":false)"), 0);
  std::vector<std::unique_ptr<Member>> waiting;
  for (char name = 'm'; name < 'z'; ++name) {
    waiting.push_back(std::make_unique<Member>(test, std::string(5, name)));
    join(*waiting.back(), anna);
    ++test.now;
  }
  ASSERT_EQ(anna.ask("legion.set_open", R"("open":true)"), 0);
  const auto isIn = [&](const auto& member) { return member->legion() == anna.legion(); };
  EXPECT_EQ(std::ranges::find_if_not(waiting, isIn) - waiting.begin(), 5);
  EXPECT_EQ(anna.holds().member.applicants, 8);
  EXPECT_FALSE(isIn(waiting.back()));
  EXPECT_EQ(waiting.back()->ask("legion.list"), 0);
  EXPECT_TRUE(isIn(waiting.back()));
  test.now += hours(2);
  anna.state();
  EXPECT_TRUE(std::ranges::all_of(waiting, isIn));
  EXPECT_EQ(anna.holds().member.applicants, 0);
}

TEST_F(LegionTest, NewcomersSeeThoseWithRoom) {
  found(anna);
  const auto isListed = [&] {
    std::vector<LegionCard> legions;
    Fields::read(boris.request("legion.list")["legions"], legions);
    return std::ranges::count(legions, "铁壁先锋", &LegionCard::name) == 1;
  };
  EXPECT_TRUE(isListed());
  ASSERT_EQ(anna.ask("test.fill_legion"), 0);
  EXPECT_FALSE(isListed());
  std::vector<LegionPerson> members;
  Fields::read(anna.request("legion.members")["members"], members);
  ASSERT_EQ(anna.ask("legion.dismiss", Member::arg("player", int64_t(members.back().id))), 0);
  EXPECT_TRUE(isListed());
}

TEST_F(LegionTest, TheSmallestCanBeFoundToo) {
  std::vector<std::unique_ptr<Member>> founders;
  for (char name = 'j'; name <= 'z'; ++name) {
    founders.push_back(std::make_unique<Member>(test, std::string(5, name)));
    found(*founders.back(), std::string("连队") + name, name);
  }
  std::set<LegionId> seen;
  bool more = true;
  while (more) {
    const Json answer = boris.request("legion.list", Member::arg("from", int64_t(seen.size())));
    std::vector<LegionCard> legions;
    Fields::read(answer["legions"], legions);
    ASSERT_FALSE(legions.empty());
    for (const LegionCard& legion : legions) EXPECT_TRUE(seen.insert(legion.id).second);
    more = answer["more"].exists();
  }
  for (const auto& founder : founders) EXPECT_TRUE(seen.contains(LegionId{founder->legion()}));
}

// The most active player takes over a legion that a computer commander leads.
TEST_F(LegionTest, ComputersTrustTheMostActivePlayer) {
  std::vector<LegionCard> legions;
  Fields::read(anna.request("legion.list")["legions"], legions);
  ASSERT_EQ(anna.ask("legion.apply", Member::arg("legion", int64_t(legions[0].id))), 0);
  for (int day = 0; day < 15; ++day) {
    anna.ask("legion.harvest", Member::arg("kind", 3));
    test.now += days(1);
  }
  EXPECT_EQ(anna.holds().member.post, legionCommander);
  // Away for long, only another player would take over.
  test.now += days(9);
  EXPECT_EQ(anna.holds().member.post, legionCommander);
}

TEST_F(LegionTest, StrangersWhoJoinWhileTheCommanderIsAwayWaitAWeekForTheCommand) {
  found(anna);
  ASSERT_EQ(anna.ask("legion.set_open", R"("open":false)"), 0);
  const int64_t legion = anna.legion();
  test.now += days(8);
  ASSERT_EQ(boris.ask("legion.apply", Member::arg("legion", legion)), 0);
  test.now += hours(3);
  EXPECT_EQ(boris.ask("legion.list"), 0);
  EXPECT_EQ(boris.legion(), legion) << "nobody else can let him in";
  for (int day = 0; day < 6; ++day) {
    test.now += days(1);
    boris.ask("legion.view");
  }
  EXPECT_EQ(boris.holds().member.post, privatePost);
  test.now += days(2);
  boris.ask("legion.view");
  EXPECT_EQ(boris.holds().member.post, legionCommander);
}

TEST_F(LegionTest, ADeputyReviewsWhileTheCommanderIsAway) {
  found(anna);
  join(boris, anna);
  ASSERT_EQ(anna.ask("legion.appoint", Member::arg("player", boris.id) + R"(,"post":2)"), 0);
  ASSERT_EQ(anna.ask("legion.set_open", R"("open":false)"), 0);
  for (int day = 0; day < 7; ++day) {
    test.now += days(1);
    boris.ask("legion.view");
  }
  Member clara{test, "Clara"};
  join(clara, boris);
  test.now += hours(3);
  EXPECT_EQ(clara.ask("legion.list"), 0);
  EXPECT_EQ(clara.legion(), 0);
  EXPECT_EQ(boris.holds().member.post, 2) << "until midnight";
}

TEST_F(LegionTest, PostsAreWonInBattle) {
  found(anna);
  join(boris, anna);
  EXPECT_EQ(boris.ask("legion.challenge_post", Member::arg("post", 2)), codeOf(postNotContested));
  ASSERT_EQ(boris.ask("test.legion", R"("strength":2000)"), 0);
  ASSERT_EQ(boris.ask("legion.challenge_post", Member::arg("post", 30)), 0);
  EXPECT_EQ(boris.holds().member.post, 30);
  EXPECT_EQ(boris.ask("legion.challenge_post", Member::arg("post", 40)), codeOf(postNotHigher));
  ASSERT_EQ(anna.ask("legion.transfer", Member::arg("player", boris.id)), 0);
  EXPECT_EQ(boris.holds().member.post, legionCommander);
  EXPECT_EQ(anna.holds().member.post, privatePost);
  const auto notices = boris.holds().notices.unseen;
  ASSERT_FALSE(notices.empty());
  EXPECT_EQ(notices.rbegin()->second.kind, NoticeKind::Legion);
  EXPECT_EQ(notices.rbegin()->second.parameters, std::vector<std::string>{"司令"});
}

// Two members want the same post at the same moment.
TEST_F(LegionTest, NobodyFightsAnotherThanTheShownHolder) {
  found(anna);
  Member clara{test, "Clara"};
  for (Member* member : {&boris, &clara}) {
    join(*member, anna);
    ASSERT_EQ(member->ask("test.legion", R"("strength":2000)"), 0);
  }
  const std::string vacant = R"("post":30,"holder":0)";
  ASSERT_EQ(boris.ask("legion.challenge_post", vacant), 0);
  EXPECT_EQ(clara.ask("legion.challenge_post", vacant), codeOf(postHolderChanged));
  const std::string held = R"("post":30,)" + Member::arg("holder", boris.id);
  EXPECT_EQ(clara.ask("legion.challenge_post", held + R"(,"power":1)"), codeOf(enemyStronger));
  EXPECT_EQ(clara.holds().member.postFights.today(test.now), 0);
  EXPECT_EQ(clara.ask("legion.challenge_post", held), 0);
}

TEST_F(LegionTest, WritesToThoseItDemotesOrRejects) {
  const auto received = [](Member& member, int body) {
    const auto mails = member.holds().mails.mails;
    return std::ranges::count_if(mails, [&](auto& mail) { return mail.second.body == body; });
  };
  found(anna);
  ASSERT_EQ(anna.ask("legion.set_open", "\"open\":false"), 0);
  const std::string theBoris = Member::arg("player", boris.id);
  join(boris, anna);
  ASSERT_EQ(anna.ask("legion.review", theBoris + ",\"accept\":false"), 0);
  EXPECT_EQ(received(boris, rejectedMail), 1);

  join(boris, anna);
  ASSERT_EQ(anna.ask("legion.review", theBoris + ",\"accept\":true"), 0);
  ASSERT_EQ(anna.ask("legion.appoint", theBoris + ",\"post\":2"), 0);
  EXPECT_EQ(received(boris, relievedMail), 0);
  ASSERT_EQ(anna.ask("legion.appoint", theBoris + ",\"post\":51"), 0);
  EXPECT_EQ(received(boris, relievedMail), 1);
  for (const int post : {2, 51, 2, 51, 2, 51, 2, 51, 2, 51, 2, 51})
    anna.ask("legion.appoint", theBoris + ',' + Member::arg("post", post));
  EXPECT_LE(received(boris, relievedMail), 3) << "such letters push out others";

  for (int day = 0; day < 10; ++day) {
    test.now += days(1);
    boris.ask("legion.view");
  }
  EXPECT_EQ(boris.holds().member.post, legionCommander);  // though computers have more merit
  EXPECT_EQ(received(anna, absentMail), 1);
  EXPECT_EQ(received(anna, relievedMail), 0);
}

TEST_F(LegionTest, OfAnEarlierVersionKeepsItsCommander) {
  found(anna);
  join(boris, anna);
  ASSERT_EQ(anna.ask("test.come_from_earlier_version"), 0);
  test.now += days(3);
  boris.ask("legion.view");
  EXPECT_EQ(anna.holds().member.post, legionCommander);
}

TEST_F(LegionTest, OfAnEarlierVersionComesBackFromAComputerCommander) {
  found(anna);
  const int64_t computer = anna.request("legion.members")["heir"].integer();
  const auto transfer = [&](Member& member) {
    return member.ask("legion.transfer", Member::arg("player", computer));
  };
  ASSERT_EQ(transfer(anna), 0);
  for (const char* forget :
       {"UPDATE state SET json = replace(json, '\"_command\"', '\"_none\"')",
        "UPDATE change SET json = replace(json, '\"_command\"', '\"_none\"')"}) {
    test.server->storage().write(forget, {});
  }
  test.server->storage().commit();
  test.restart();
  Member back{test, 'a'};
  EXPECT_EQ(back.holds().member.post, legionCommander);
  ASSERT_EQ(transfer(back), 0);
  EXPECT_EQ(back.holds().member.post, privatePost) << "given away for good";
}

// Legions called their own section as their members call what they keep of it.
TEST_F(LegionTest, OfAnEarlierVersionIsKeptWhole) {
  found(anna);
  join(boris, anna);
  const LegionState before = anna.state();
  Storage& storage = test.server->storage();
  storage.write("INSERT INTO state SELECT owner, json FROM change WHERE owner < ? AND number = 1",
                {-1'000'000});
  storage.write("DELETE FROM change WHERE owner < ? AND number = 1", {-1'000'000});
  for (
      const char* rename :
      {R"(UPDATE state SET json = replace(json, '"legionHall":', '"legion":') WHERE owner < ?)",
       R"(UPDATE change SET json = replace(json, '"legionHall":', '"legion":') WHERE owner < ?)"}) {
    storage.write(rename, {-1'000'000});
    EXPECT_GT(storage.changed(), 0) << rename;
  }
  storage.commit();
  // The second time, changes under the present name have been added.
  for (const int turn : {1, 2}) {
    test.restart();
    Member leader{test, 'a'}, member{test, 'b'};
    leader.lastId = member.lastId = 1000 * turn;
    const LegionState after = leader.state();
    EXPECT_EQ(after.card.name, before.card.name);
    EXPECT_EQ(after.card.exp, before.card.exp);
    EXPECT_EQ(after.card.members, before.card.members);
    EXPECT_EQ(leader.holds().member.post, legionCommander);
    EXPECT_EQ(member.state().card.id, before.card.id);
    EXPECT_EQ(leader.ask("legion.announce", R"("text":"公告)" + std::to_string(turn) + '"'), 0);
  }
}

TEST_F(LegionTest, TreasuryChestsLeftClosedArePaidAtMidnight) {
  found(anna, "金库军团", 500'000);
  join(boris, anna);
  for (Member* member : {&anna, &boris}) {
    for (int i = 0; i < giftsADay; ++i) member->ask("legion.give", Member::arg("gift", 3));
  }
  EXPECT_EQ(anna.ask("legion.open_chest", Member::arg("chest", 1)), 0);
  test.now += days(1);
  anna.state();
  EXPECT_EQ(booksEarned(anna), 0);
  EXPECT_EQ(booksEarned(boris), 5);
}

TEST_F(LegionTest, TreasuryChestsLeftClosedArePaidToALeaver) {
  found(anna, "金库军团", 500'000);
  found(boris, "另一军团", 500'000);
  Member clara{test, "clara"};
  join(clara, anna);
  for (Member* member : {&anna, &boris}) {
    for (int i = 0; i < giftsADay; ++i) member->ask("legion.give", Member::arg("gift", 3));
  }
  ASSERT_EQ(clara.ask("legion.take_salary"), 0);
  ASSERT_EQ(clara.ask("legion.give", Member::arg("gift", 3)), 0);
  ASSERT_EQ(anna.ask("legion.dismiss", Member::arg("player", clara.id)), 0);
  EXPECT_EQ(booksEarned(clara), 5);
  join(clara, boris);
  EXPECT_EQ(clara.ask("legion.give", Member::arg("gift", 3)), 0);
  EXPECT_EQ(clara.ask("legion.open_chest", Member::arg("chest", 1)), codeOf(takenToday));
  test.now += days(1);
  anna.state(), boris.state();
  EXPECT_EQ(booksEarned(clara), 5);
}

TEST_F(LegionTest, APostPaysWhatWasHeldAllDay) {
  found(anna);
  join(boris, anna);
  Member clara{test, "clara"};
  join(clara, anna);
  const auto salary = [&](Member& member) {
    const int64_t before = member.holds().silver;
    EXPECT_EQ(member.ask("legion.take_salary"), 0);
    return member.holds().silver - before;
  };
  const int64_t exp = 70'000;
  const auto pay = [&](int post) { return 50 * salaryOf(shippedTables(), exp, post)[0].num; };
  ASSERT_GT(pay(2), pay(privatePost));
  const auto appoint = [&](Member& member, int post) {
    ASSERT_EQ(anna.ask("legion.appoint",
                       Member::arg("player", member.id) + ',' + Member::arg("post", post)),
              0);
  };
  // The same post for each member, for a moment.
  appoint(boris, 2);
  EXPECT_EQ(salary(boris), pay(privatePost));
  appoint(clara, 2);
  EXPECT_EQ(salary(clara), pay(privatePost));
  EXPECT_EQ(salary(anna), pay(legionCommander)) << "the founder had no other post";

  test.now += days(1);
  appoint(clara, 2);
  EXPECT_EQ(salary(clara), pay(2)) << "who is appointed again has given up nothing";
  EXPECT_EQ(salary(boris), pay(privatePost));
  // Nor does a party pay whoever commands it only while it ends.
  ASSERT_EQ(anna.ask("legion.transfer", Member::arg("player", boris.id)), 0);
  ASSERT_EQ(anna.ask("legion.hold_party", Member::arg("kind", 3)), 0);
  const std::string feast = Member::arg("party", anna.state().parties.back().number);
  ASSERT_EQ(boris.ask("legion.join_party", feast), 0);
  ASSERT_EQ(anna.ask("legion.start_party", feast), 0);
  const auto& party = shippedTables().of<LegionParty>().at(3);
  EXPECT_EQ(boris.holds().member.gains.at(0).awards.at(0).num, party.silver);
}

TEST_F(LegionTest, WhoLeavesGetsTheDaysSalaryOnce) {
  found(anna);
  join(boris, anna);
  Member clara{test, "clara"};
  join(clara, anna);
  const auto salaries = [](Member& member) {
    return std::ranges::count(member.holds().member.gains, "军团工资", &LegionGain::title);
  };
  ASSERT_EQ(anna.ask("legion.dismiss", Member::arg("player", boris.id)), 0);
  EXPECT_EQ(salaries(boris), 1);
  join(boris, anna);
  EXPECT_EQ(boris.ask("legion.take_salary"), codeOf(takenToday));
  ASSERT_EQ(boris.ask("legion.leave"), 0);
  EXPECT_EQ(salaries(boris), 1);
  ASSERT_EQ(clara.ask("legion.take_salary"), 0);
  ASSERT_EQ(clara.ask("legion.leave"), 0);
  EXPECT_EQ(salaries(clara), 0);
}

TEST_F(LegionTest, TheNewsTellOfAllWhoJoin) {
  found(anna);
  join(boris, anna);
  const int joined = anna.state().card.members;
  EXPECT_GT(joined, 2) << "with computer commanders";
  EXPECT_EQ(std::ranges::count_if(
                boris.state().news,
                [](const LegionNews& news) { return news.text.ends_with("加入了军团"); }),
            joined - 1);
}

TEST_F(LegionTest, SevenDaysOfEverything) {
  found(anna, "七日军团", 500'000);  // level 41: all is open
  join(boris, anna);
  const Tables& tables = shippedTables();
  for (int day = 0; day < 7; ++day) {
    for (Member* member : {&anna, &boris}) {
      const auto once = [&](const char* what, const std::string& arguments, Refusal again) {
        EXPECT_EQ(member->ask(what, arguments), 0) << what << " on day " << day;
        EXPECT_EQ(member->ask(what, arguments), codeOf(again)) << what << " on day " << day;
      };
      once("legion.take_salary", "", takenToday);
      once("legion.harvest", Member::arg("kind", 1), harvested);
      for (int i = 1; i < giftsADay; ++i) member->ask("legion.give", Member::arg("gift", 3));
      once("legion.give", Member::arg("gift", 1), noGiftsLeft);
      for (int i = 1; i < throwsADay; ++i) member->ask("legion.throw_dice");
      once("legion.throw_dice", "", noThrowsLeft);
      member->ask("legion_boss.attack");
      once("legion_boss.attack", "", noBossFightsLeft);
      const int level = skillLevelOf(Player(), 1) + day;
      EXPECT_EQ(member->ask("legion.raise_skill", Member::arg("skill", 1)), 0) << level;
      once("escort.start", Member::arg("partner", member == &anna ? boris.id : anna.id),
           convoyOnRoad);
    }
    // Together they have given enough for the first chest.
    EXPECT_EQ(anna.ask("legion.open_chest", Member::arg("chest", 1)), 0);
    EXPECT_EQ(anna.ask("legion.open_chest", Member::arg("chest", 1)), codeOf(takenToday));
    // A party for two.
    anna.ask("legion.hold_party", Member::arg("kind", 1));
    const LegionState state = anna.state();
    if (!state.parties.empty()) {
      boris.ask("legion.join_party", Member::arg("party", state.parties.back().number));
    }
    const WarDate next = nextWar(test.now);
    if (next.round != WarRound::Final) {
      const bool isNew = boris.ask("legion_war.enter") == 0;
      EXPECT_EQ(boris.ask("legion_war.enter"), codeOf(alreadyEntered)) << isNew;
    }
    test.now += days(1);
    EXPECT_FALSE(anna.holds().member.gains.empty());  // dice at least
    EXPECT_EQ(anna.ask("legion.collect"), 0);
    EXPECT_EQ(anna.ask("legion.collect"), codeOf(nothingEarned));
  }
  EXPECT_EQ(skillLevelOf(
                [&] {
                  Player player;
                  player.edit<Membership>() = anna.holds().member;
                  return player;
                }(),
                1),
            7);
  int wars = 0;
  for (const auto& [id, mail] : boris.holds().mails.mails) {
    if (mail.body == 6034) {
      ++wars;
      EXPECT_FALSE(mail.awards.empty());
    }
  }
  EXPECT_GE(wars, 2);
  WarState war;
  Fields::read(boris.request("legion_war.view")["war"], war);
  EXPECT_EQ(war.report.battles.size(), 5);
  EXPECT_EQ(weekOf(aMonday) + 1, weekOf(test.now));
  EXPECT_TRUE(isOpen(tables, LegionPart::Boss, anna.state().card.exp));
}

// A convoy belongs to the player who sent it, not to the legion.
TEST_F(LegionTest, WhoLeavesKeepsTheConvoy) {
  found(anna);
  join(boris, anna);
  ASSERT_EQ(boris.ask("escort.start", Member::arg("partner", anna.id)), 0);
  const Holds before = boris.holds();
  ASSERT_EQ(anna.ask("legion.dismiss", Member::arg("player", boris.id)), 0);
  EXPECT_EQ(boris.legion(), 0);
  EXPECT_EQ(anna.ask("escort.rob", Member::arg("owner", boris.id)), codeOf(convoyGone))
      << "she still guards it";
  test.now += escortTime;
  const Holds after = boris.holds();
  const int64_t gain = after.silver - before.silver;
  EXPECT_TRUE(gain == before.escort.silver ||
              gain == before.escort.silver - lootOf(before.escort.silver));
  EXPECT_FALSE(after.escort.isOnRoad());
  EXPECT_EQ(boris.holds().silver, after.silver);
}

TEST_F(LegionTest, WhoLeavesIsPaidOnceForPartiesAndMobilisations) {
  found(anna);
  join(boris, anna);
  ASSERT_EQ(boris.ask("legion.take_salary"), 0);
  ASSERT_EQ(boris.ask("legion.hold_party", Member::arg("kind", 2)), 0);
  const auto offers = [&] {
    anna.ask("mobilise.offer");
    return anna.holds().member.offers;
  }();
  ASSERT_EQ(anna.ask("mobilise.create", Member::arg("mobilisation", offers[0])), 0);
  ASSERT_EQ(boris.ask("mobilise.join", Member::arg("mobilisation", offers[0])), 0);
  ASSERT_EQ(boris.ask("legion.leave"), 0);
  EXPECT_EQ(boris.ask("legion.apply", Member::arg("legion", 1)), codeOf(leftLately));
  EXPECT_TRUE(boris.holds().member.gains.empty());

  const auto& call = shippedTables().of<Mobilisation>().at(offers[0]);
  Act act{};
  for (int i = 0; mobilisedKind(act) != call.kind; act = Act{++i}) {
  }
  const std::string deeds = Member::arg("act", int(act)) + ',' + Member::arg("count", call.count);
  ASSERT_EQ(anna.ask("test.act", deeds), 0);
  const auto gains = boris.holds().member.gains;
  ASSERT_EQ(gains.size(), 1);
  EXPECT_EQ(gains[0].awards[0], (AwardEntry{call.contribution(), AwardType::Contribution, 0}));
  ASSERT_EQ(anna.ask("test.act", deeds), 0);  // it is over
  test.now += days(1);                        // the party fills up without its host
  boris.holds();
  const auto all = boris.holds().member.gains;
  ASSERT_EQ(all.size(), 2);
  const auto& party = shippedTables().of<LegionParty>().at(2);
  EXPECT_EQ(all[1].awards[0], (AwardEntry{party.silver * party.hostTimes, AwardType::Silver, 1}));
}

TEST_F(LegionTest, APartyThatNobodyElseComesToKeepsNoGuests) {
  found(anna);
  ASSERT_EQ(anna.ask("legion.set_open", R"("open":false)"), 0);
  std::vector<LegionPerson> computers;
  Fields::read(anna.request("legion.members")["members"], computers);
  for (const LegionPerson& computer : computers)
    anna.ask("legion.dismiss", Member::arg("player", static_cast<int64_t>(computer.id)));
  join(boris, anna);
  ASSERT_EQ(anna.ask("legion.review", Member::arg("player", boris.id) + R"(,"accept":true)"), 0);
  ASSERT_EQ(boris.ask("legion.hold_party", Member::arg("kind", 2)), 0);
  ASSERT_EQ(anna.ask("legion.join_party", Member::arg("party", 1)), 0);
  ASSERT_EQ(boris.ask("legion.take_salary"), 0);
  ASSERT_EQ(boris.ask("legion.leave"), 0);
  test.now += days(1) + hours(1);
  EXPECT_TRUE(anna.state().parties.empty());
  for (Member* guest : {&anna, &boris}) EXPECT_EQ(guest->holds().member.gains.size(), 1);
}

TEST_F(LegionTest, AMobilisationCountsAllMembersAndPaysWhoAnswered) {
  found(anna);
  join(boris, anna);
  anna.ask("mobilise.offer");
  const int offer = anna.holds().member.offers.at(0);
  ASSERT_EQ(anna.ask("mobilise.create", Member::arg("mobilisation", offer)), 0);
  const auto& call = shippedTables().of<Mobilisation>().at(offer);
  Act act{};
  for (int i = 0; mobilisedKind(act) != call.kind; act = Act{++i}) {
  }
  ASSERT_EQ(
      boris.ask("test.act", Member::arg("act", int(act)) + ',' + Member::arg("count", call.count)),
      0);
  EXPECT_EQ(anna.holds().member.gains.size(), 1);
  EXPECT_TRUE(boris.holds().member.gains.empty());
}

TEST_F(LegionTest, TheCommanderKnowsWhoTakesOver) {
  found(anna);
  const auto heir = [](Member& member) {
    const Json heir = member.request("legion.members")["heir"];
    return heir.exists() ? heir.integer() : 0;
  };
  EXPECT_GT(heir(anna), 0) << "a computer commander";
  join(boris, anna);
  EXPECT_EQ(heir(anna), boris.id);
  EXPECT_EQ(heir(boris), 0);
  ASSERT_EQ(anna.ask("legion.leave"), 0);
  EXPECT_EQ(boris.holds().member.post, legionCommander);
}

TEST_F(LegionTest, MailGoesToAllMembers) {
  found(anna);
  const auto write = [&] { return anna.ask("legion.write", R"("text":"今晚集合")"); };
  EXPECT_EQ(write(), 0) << "computer commanders take it as they take private letters";
  join(boris, anna);
  EXPECT_EQ(write(), 0);
  const auto mails = boris.holds().mails.mails;
  EXPECT_EQ(std::ranges::count_if(
                mails, [](const auto& mail) { return mail.second.ownBody == "今晚集合"; }),
            1);
  EXPECT_EQ(write(), codeOf(noLegionMailsLeft));
}

TEST_F(LegionTest, WhoChangesLegionsFightsTheWarForOne) {
  found(anna);
  join(boris, anna);
  const auto fighters = [](Member& member) {
    WarState war;
    Fields::read(member.request("legion_war.view")["war"], war);
    return war.entered;
  };
  const auto isEntered = [&](Member& member) {
    return std::ranges::count(fighters(member), PlayerId{boris.id}, &WarFighter::id);
  };
  ASSERT_EQ(boris.ask("legion_war.enter"), 0);
  ASSERT_EQ(anna.ask("legion.dismiss", Member::arg("player", boris.id)), 0);
  EXPECT_EQ(isEntered(anna), 1) << "the award is promised";
  std::vector<LegionCard> legions;
  Fields::read(boris.request("legion.list")["legions"], legions);
  ASSERT_EQ(boris.ask("legion.apply", Member::arg("legion", int64_t(legions[1].id))), 0);
  ASSERT_EQ(boris.ask("legion_war.enter"), 0);
  EXPECT_EQ(boris.ask("legion_war.enter"), codeOf(alreadyEntered));
  EXPECT_EQ(isEntered(anna), 0);
  EXPECT_EQ(isEntered(boris), 1);
  test.now = nextWar(test.now).time + 1;
  int entries = 0;
  for (const auto& [id, mail] : boris.holds().mails.mails) entries += mail.body == 6036;
  EXPECT_EQ(entries, 1);
}

TEST_F(LegionTest, WhoChangesLegionsReadsOfTheOneFoughtFor) {
  found(anna);
  join(boris, anna);
  const auto former = anna.legion();
  const auto war = [&] {
    WarState war;
    Fields::read(boris.request("legion_war.view")["war"], war);
    return war;
  };
  ASSERT_EQ(boris.ask("legion_war.enter"), 0);
  ASSERT_EQ(anna.ask("legion.dismiss", Member::arg("player", boris.id)), 0);
  std::vector<LegionCard> legions;
  Fields::read(boris.request("legion.list")["legions"], legions);
  ASSERT_EQ(boris.ask("legion.apply", Member::arg("legion", int64_t(legions[1].id))), 0);
  test.now = nextWar(test.now).time + 1;
  for (const bool hasEnteredAnew : {false, true}) {
    if (hasEnteredAnew) {
      ASSERT_EQ(boris.ask("legion_war.enter"), 0);
    }
    EXPECT_EQ(war().side, former) << hasEnteredAnew;
    EXPECT_EQ(std::ranges::count(war().report.fighters, PlayerId{boris.id}, &WarFighter::id), 1);
  }
  test.now = nextWar(test.now).time + 1;
  EXPECT_EQ(war().side, boris.legion());
}

TEST_F(LegionTest, TheWarPaysWhoEnteredAndLeft) {
  found(anna);
  ASSERT_EQ(anna.ask("legion_war.enter"), 0);
  ASSERT_EQ(anna.ask("legion.leave"), 0);  // no legion has players now
  test.now = nextWar(test.now).time + 1;
  std::multiset<int> bodies;
  for (const auto& [id, mail] : anna.holds().mails.mails) bodies.insert(mail.body);
  EXPECT_EQ(bodies.count(6036), 1);  // for entering
  EXPECT_EQ(bodies.count(6034), 1);  // for the legion's place
}

TEST_F(LegionTest, AsManyFightInTheWarAsHaveEntered) {
  found(anna);
  const auto war = [&] {
    WarState war;
    Fields::read(anna.request("legion_war.view")["war"], war);
    return war;
  };
  std::set<std::string> names;
  int defeats = 0;
  for (const bool isLarge : {false, true}) {
    if (isLarge) {
      ASSERT_EQ(anna.ask("test.fill_legion"), 0);
    }
    test.now = nextWar(test.now).time - hours(37);
    EXPECT_TRUE(war().entered.empty());  // it is night
    ASSERT_EQ(anna.ask("legion_war.enter"), 0);
    test.now = nextWar(test.now).time - minutes(8);
    const int entered = static_cast<int>(war().entered.size());
    EXPECT_GT(entered, 1);
    test.now += minutes(8);
    for (const WarBattle& battle : war().report.battles) {
      EXPECT_LE(battle.lost, entered);
      if (battle.won) continue;
      ++defeats;
      EXPECT_EQ(battle.lost, entered);
      const Json fight =
          anna.request("fight.watch", Member::arg("fight", battle.fights.at(0)))["fight"];
      names.insert(fight["attacker"]["name"].text());
      names.insert(fight["defender"]["name"].text());
    }
  }
  EXPECT_GT(defeats, 1);
  EXPECT_EQ(names.size(), static_cast<size_t>(defeats) + 1);  // each enemy has their own
}

TEST_F(LegionTest, AWarAmongRequestsHasAsManyBattles) {
  test.forMany = true;
  test.restart();
  Member clara{test, "clara"};
  found(clara);
  ASSERT_EQ(clara.ask("test.fill_legion"), 0);  // a battle of so many takes several portions
  for (int evening = 0; evening < 8; ++evening) {
    test.now = nextWar(test.now).time;
    test.server->tick();
    int portions = 1;
    while (test.server->work()) ++portions;
    EXPECT_GT(portions, 10);
    WarState war;
    Fields::read(clara.request("legion_war.view")["war"], war);
    int wins = 0;
    for (const WarRow& row : war.last) wins += row.wins;
    EXPECT_EQ(wins, 5 * static_cast<int>(war.last.size()) / 2);
    std::set<std::string> enemies;
    for (const WarBattle& battle : war.report.battles) enemies.insert(battle.enemy);
    EXPECT_EQ(enemies.size(), war.report.battles.size());  // each only once, also in the final
  }
}

// What was paid for and can't happen any more comes back; the name is free again.
TEST_F(LegionTest, EndsWithItsLastMember) {
  found(anna, "铁壁先锋", 200'000);
  std::vector<LegionPerson> members;
  Fields::read(anna.request("legion.members")["members"], members);
  for (const LegionPerson& member : members) {
    if (member.post != legionCommander) {
      ASSERT_EQ(anna.ask("legion.dismiss", Member::arg("player", int64_t(member.id))), 0);
    }
  }
  ASSERT_EQ(anna.ask("legion.hold_party", Member::arg("kind", 2)), 0);
  ASSERT_EQ(anna.ask("legion.throw_dice"), 0);
  const Holds before = anna.holds();
  ASSERT_EQ(anna.ask("legion.leave"), 0);
  ASSERT_EQ(anna.ask("legion.collect"), 0);
  EXPECT_EQ(anna.holds().diamonds, before.diamonds + 60);
  EXPECT_EQ(anna.holds().contribution, before.contribution + 200);  // for the first place
  found(boris);
}

TEST(Legion, TellsAbsentApplicantsThatItEnded) {
  TestServer test;
  int64_t legion = 0;
  {
    Member anna{test, "anna"}, boris{test, "boris"};
    ASSERT_EQ(anna.ask("legion.found", R"("name":"铁壁先锋")"), 0);
    ASSERT_EQ(anna.ask("legion.set_open", R"("open":false)"), 0);
    legion = anna.legion();
    ASSERT_EQ(boris.ask("legion.apply", Member::arg("legion", legion)), 0);
  }
  test.restart();
  {
    Member anna{test, 'a'};
    std::vector<LegionPerson> members;
    Fields::read(anna.request("legion.members")["members"], members);
    for (const LegionPerson& member : members) {
      anna.ask("legion.dismiss", Member::arg("player", int64_t(member.id)));
    }
    ASSERT_EQ(anna.ask("legion.leave"), 0);
  }
  const Holds holds = Member{test, 'b'}.holds();
  EXPECT_TRUE(holds.member.applications.empty());
  ASSERT_EQ(holds.mails.mails.size(), 1);
  EXPECT_EQ(holds.mails.mails.begin()->second.body, endedMail);
}

TEST(Legion, OutlivesARestart) {
  TestServer test;
  std::string before;
  {
    Member anna{test, "anna"};
    ASSERT_EQ(anna.ask("legion.found", R"("name":"铁壁先锋")"), 0);
    ASSERT_EQ(anna.ask("legion.harvest", Member::arg("kind", 3)), 0);
    before = anna.request("legion.view")["legion"].dump();
  }
  test.restart();
  Member again{test, 'a'};
  EXPECT_EQ(again.request("legion.view")["legion"].dump(), before);
}

TEST(Legion, LevelsAndScoresFollowTheTables) {
  const Tables& tables = shippedTables();
  EXPECT_EQ(legionLevelAt(tables, 0).id, 1);
  EXPECT_EQ(legionLevelAt(tables, 57379).id, 19);
  EXPECT_EQ(legionLevelAt(tables, 57380).id, 20);
  EXPECT_FALSE(isOpen(tables, LegionPart::Skills, 57379));
  EXPECT_TRUE(isOpen(tables, LegionPart::Skills, 57380));
  EXPECT_EQ(warScoreOf(tables, WarRound::Early, 11), 20);
  EXPECT_EQ(warScoreOf(tables, WarRound::Semi, 400), 20);
  EXPECT_EQ(warScoreOf(tables, WarRound::Final, 8), 100);
  EXPECT_EQ(warScoreOf(tables, WarRound::Final, 9), 0);
  const Time monday = aMonday / days(1) * days(1);
  EXPECT_EQ(nextWar(monday).round, WarRound::Early);
  EXPECT_EQ(nextWar(nextWar(monday).time).round, WarRound::Semi);
}

}  // namespace
