#include <gtest/gtest.h>

#include "EventYear.h"
#include "rules/EventStock.h"
#include "rules/Expense.h"
#include "rules/Holdings.h"
#include "rules/Mail.h"
#include "rules/Offer.h"
#include "rules/event/Assembly.h"
#include "rules/event/DrawEvent.h"
#include "rules/event/EnergyGathering.h"
#include "rules/event/EventRefusals.h"
#include "rules/event/IronMineDig.h"
#include "rules/event/LuckyCat.h"
#include "rules/event/MilitarySupply.h"
#include "rules/event/RechargeEvents.h"
#include "rules/event/SalesEvents.h"
#include "rules/event/Treasury.h"
#include "server/Request.h"

namespace {

const Feature classics{{"test.classics", [](Request& request) {
                          for (int type = 1; type <= 5; ++type) {
                            request.announce(Act::FoughtClassic, 1, type);
                          }
                          return Outcome{};
                        }}};

// What others have bought of a limited tank.
const Feature sales{{"test.sold", [](Request& request) {
                       const auto run =
                           limitSale.run(request.tables(), request.district(), request.now());
                       const auto& row =
                           request.tables().of<LimitSaleOffer>().at(request.arg<int>("offer"));
                       request.district().edit<EventStock>().add(run.value(), row.stock(),
                                                                 request.arg<int64_t>("count"));
                       return Outcome{};
                     }}};

const Feature fights{{"test.spend_energy", [](Request& request) {
                        request.announce(Act::SpentEnergy, request.arg<int64_t>("count"));
                        return Outcome{};
                      }}};

const EventPlay supply{"military_supply", [](EventYear& year) { year.request("test.classics"); }};

// A seventh of what earns the last award, each day.
void drawTo(EventYear& year, const DrawEvent& event, int64_t points) {
  const EventRun run = event.run(shippedTables(), year.player, year.test.now).value();
  const int64_t goal = event.points(year.player, run) + points / 7 + 1;
  const std::string arguments = "\"event\":\"" + event.name() +
                                "\",\"pool\":" + std::to_string(event.terms().pools.size()) +
                                ",\"count\":" + std::to_string(event.terms().many);
  while (event.points(year.player, run) < goal) {
    year.request("test.wealth");
    ASSERT_EQ(year.request("event.draw", arguments), 0);
  }
}
const EventPlay draws[] = {
    {"search_treasure", [](EventYear& year) { drawTo(year, searchTreasure, 1200); }},
    {"earth_soul", [](EventYear& year) { drawTo(year, earthSoul, 10'000); }},
    {"pub", [](EventYear& year) { drawTo(year, pubDraw, 300); }},
    {"beat_enemy", [](EventYear& year) { drawTo(year, beatEnemy, 108'888); }}};

class EventGames : public testing::Test {
 protected:
  EventGames() { client.play(); }
  int ask(const std::string& name, const std::string& arguments = "") {
    return TestClient::code(client.request(name, arguments));
  }
  void give(AwardType type, int64_t num, int id = 0) {
    ask("test.gift", "\"type\":" + std::to_string(int(type)) + ",\"num\":" + std::to_string(num) +
                         ",\"what\":" + std::to_string(id));
  }
  int64_t has(AwardType type, int id = 0) const { return amountOf(player, type, id, test.now); }

  EventRun wait(const char* event) { return waitFor(event, test, client); }
  int draw(const char* event, int pool, int count) {
    return ask("event.draw", "\"event\":\"" + std::string(event) + "\",\"pool\":" +
                                 std::to_string(pool) + ",\"count\":" + std::to_string(count));
  }
  int claim(const char* ladder, int row) {
    return ask("award.claim",
               "\"ladder\":\"" + std::string(ladder) + "\",\"row\":" + std::to_string(row));
  }
  void recharge(const std::string& product) {
    const Json order = client.request("recharge.order", "\"product\":\"" + product + '"');
    ASSERT_EQ(ask("recharge.confirm", "\"receipt\":\"" + std::string(order["order"].text()) + '"'),
              0);
  }
  int buy(const char* shop, int offer, int count = 1) {
    return ask("offer.buy", "\"shop\":\"" + std::string(shop) + "\",\"offer\":" +
                                std::to_string(offer) + ",\"count\":" + std::to_string(count));
  }

  TestServer test;
  TestClient client{test};
  const Player& player = client.player;
};

TEST_F(EventGames, EveryDrawIsOfItsPoolAndPaidOnce) {
  for (const DrawEvent* event : DrawEvent::all()) {
    const auto& terms = event->terms();
    const EventRun run = wait(terms.name);
    for (int pool = 1; pool <= int(terms.pools.size()); ++pool) {
      EXPECT_EQ(draw(terms.name, pool, terms.many), codeOf(shortOf(AwardType::Diamond)))
          << terms.name;
      const int64_t price = event->price(player, run, pool, terms.many, test.now);
      EXPECT_EQ(price,
                (terms.many - (pool == 1 ? terms.free : 0)) * terms.pools[size_t(pool) - 1].price);
      give(AwardType::Diamond, price - has(AwardType::Diamond));
      const Json answer =
          client.request("event.draw", "\"event\":\"" + std::string(terms.name) +
                                           "\",\"pool\":" + std::to_string(pool) +
                                           ",\"count\":" + std::to_string(terms.many));
      ASSERT_EQ(TestClient::code(answer), 0);
      EXPECT_EQ(has(AwardType::Diamond), 0);
      std::vector<int> drawn;
      Fields::read(answer["drawn"], drawn);
      EXPECT_EQ(int(drawn.size()), terms.many);
      for (const int prize : drawn) {
        EXPECT_EQ(shippedTables().of<DrawPrize>(terms.table).at(prize).pool, pool);
      }
    }
    EXPECT_GE(event->points(player, run), terms.many * int64_t(terms.pools.size()));
    test.now = run.end;
    EXPECT_EQ(draw(terms.name, 1, 1), codeOf(eventOver));
  }
}

TEST_F(EventGames, ManyDrawsEarnTheirAwardsUntilTheLastOne) {
  const EventRun run = wait("search_treasure");
  give(AwardType::Diamond, 1200 * 230);
  ASSERT_EQ(draw("search_treasure", 1, 10), 0);
  ASSERT_EQ(draw("search_treasure", 1, 9), 0);
  EXPECT_EQ(claim("search_treasure_times", 1), 2987);
  ASSERT_EQ(draw("search_treasure", 1, 1), 0);
  EXPECT_EQ(claim("search_treasure_times", 1), 0);
  EXPECT_EQ(claim("search_treasure_times", 1), codeOf(awardClaimed));
  for (int draws = 20; draws < 1200; draws += 10) ASSERT_EQ(draw("search_treasure", 1, 10), 0);
  EXPECT_EQ(claim("search_treasure_times", 7), 0);
  // The rest comes when it is over, and the next run begins anew.
  test.now = run.end + hours(1);
  ask("state.refresh");
  EXPECT_EQ(std::ranges::count(player.get<Mailbox>().mails, 6012,
                               [](const auto& mail) { return mail.second.body; }),
            1);
  const EventRun next = wait("search_treasure");
  EXPECT_EQ(searchTreasure.points(player, next), 0);
}

TEST_F(EventGames, TheCatNeverTakesMoreThanItGives) {
  wait("lucky_cat");
  for (const LuckyChance& chance : shippedTables().of<LuckyChance>()) {
    if (chance.vip > 0) break;
    give(AwardType::Diamond, chance.price);
    const int64_t before = has(AwardType::Diamond);
    ASSERT_EQ(ask("lucky_cat.take"), 0);
    const int64_t gained = has(AwardType::Diamond) - before + chance.price;
    EXPECT_GE(gained, chance.price);
    EXPECT_LE(gained, chance.top());
    EXPECT_TRUE(std::ranges::any_of(chance.bands, [&](const LuckyChance::Band& band) {
      return gained >= band.least && gained <= band.most;
    }));
  }
  EXPECT_EQ(ask("lucky_cat.take"), 2981);
}

TEST_F(EventGames, TroopsAssembleForEnergyOrDiamonds) {
  const EventRun run = wait("assembly");
  EXPECT_EQ(ask("assembly.step"), 2987);
  for (const AssemblyStep& step : shippedTables().of<AssemblyStep>()) {
    give(AwardType::Diamond, std::max<int64_t>(0, step.diamonds - has(AwardType::Diamond)));
    const int64_t silver = has(AwardType::Silver);
    ASSERT_EQ(ask("assembly.step", "\"pay\":true"), 0) << step.id;
    EXPECT_GE(has(AwardType::Silver), silver + step.silver);
  }
  EXPECT_EQ(stateOf<Assembly>(player, run).steps, 20);
  EXPECT_EQ(ask("assembly.step", "\"pay\":true"), 2980);
}

TEST_F(EventGames, WhatEnergyHasEarnedComesByMailIfItWasNotTaken) {
  const auto leftAfter = [&](const EventRun& run) {
    test.now = run.end + hours(1);
    ask("state.refresh");
    AwardList last;
    for (const auto& [id, mail] : player.get<Mailbox>().mails) {
      if (mail.body == 6012) last = mail.awards;
    }
    return last;
  };
  const EventRun gathering = wait("junengpinhe");
  ask("test.spend_energy", "\"count\":" + std::to_string(2 * 300 * energyToGatherOne));
  EXPECT_EQ(ask("junengpinhe.merge"), 0);
  const AwardList merged = leftAfter(gathering);
  EXPECT_TRUE(std::ranges::any_of(shippedTables().of<EnergyMerge>(),
                                  [&](const auto& row) { return row.award == merged; }));

  const EventRun marching = wait("assembly");
  ask("test.spend_energy", R"("count":154)");  // one short of the third step
  EXPECT_EQ(ask("assembly.step"), 0);
  const AwardList reached = leftAfter(marching);
  EXPECT_TRUE(std::ranges::any_of(reached, [](const AwardEntry& award) {
    return award.type == AwardType::Silver && award.num == 34560;
  }));
}

TEST_F(EventGames, AFindStaysWhetherDoublingSucceedsOrNot) {
  const EventRun run = wait("iron_mine_dig");
  give(AwardType::Diamond, 100'000);
  EXPECT_EQ(ask("iron_mine.double"), codeOf(nothingToDouble));
  const auto& chances = shippedTables().of<IronMineDoubling>().at(3).chances;
  for (int dig = 0; dig < digsPerDay; ++dig) {
    ASSERT_EQ(ask("iron_mine.dig", "\"mine\":3"), 0);
    const int64_t first = stateOf<IronMineDig>(player, run).found;
    const int64_t before = has(AwardType::OrangeIron) - first;
    int doublings = 0;
    while (stateOf<IronMineDig>(player, run).mine != 0) {
      const Json question = client.request("iron_mine.double", R"("asks":true)");
      if (client.code(question) == codeOf(asksFirst)) {
        EXPECT_EQ(question["chance"].integer(), chances[size_t(doublings)]);
        ASSERT_EQ(ask("iron_mine.double"), 0);
      }
      doublings = stateOf<IronMineDig>(player, run).doublings;
    }
    EXPECT_GE(doublings, 1);  // the first never fails
    EXPECT_EQ(has(AwardType::OrangeIron), before + (first << doublings));
  }
  EXPECT_EQ(ask("iron_mine.dig", "\"mine\":3"), codeOf(noDigsLeft));
}

TEST_F(EventGames, WhatOneRechargesServesTheWholeDistrict) {
  TestClient other{test, std::string(32, 'o')};
  other.request("account.create_guest", R"("token":")" + std::string(32, 'o') + '"');
  other.request("district.enter", R"("district":1)");
  other.request("role.create", R"("head":2,"name":"战友")");
  const EventRun run = wait("all_recharge");
  EXPECT_EQ(claim("all_recharge_all", 2), codeOf(awardNotEarned));
  recharge("pq328");
  const auto claimForOther = [&](const char* ladder, int row) {
    return TestClient::code(other.request("award.claim", "\"ladder\":\"" + std::string(ladder) +
                                                             "\",\"row\":" + std::to_string(row)));
  };
  EXPECT_EQ(claim("all_recharge_own", 2), 0);
  EXPECT_EQ(claimForOther("all_recharge_all", 2), 0);
  EXPECT_EQ(claimForOther("all_recharge_own", 2), codeOf(notRecharged));
  EXPECT_EQ(claimForOther("all_recharge_all", 3), codeOf(awardNotEarned));
  // A player who was away gets it by mail.
  recharge("pq328");
  test.now = run.end + hours(1);
  other.request("state.refresh");
  EXPECT_EQ(std::ranges::count(other.player.get<Mailbox>().mails, 6012,
                               [](const auto& mail) { return mail.second.body; }),
            1);
}

TEST(RechargeDoyen, APlaceNeedsItsAmount) {
  const auto entry = [](int player, int64_t yuan, int64_t since) {
    return Rechargers::Entry{PlayerId{player}, yuan * diamondsPerYuan, since};
  };
  const auto places = doyenPlaces(
      shippedTables(), {entry(1, 9, 1), entry(2, 10, 5), entry(3, 10, 4), entry(4, 2000, 2)});
  std::map<int, int64_t> holders;
  for (const auto& [place, holder] : places) holders[place] = int64_t(holder.player);
  EXPECT_EQ(holders, (std::map<int, int64_t>{{2, 4}, {5, 3}, {6, 2}}));
}

TEST_F(EventGames, ADoyenClaimsInTheLastDaysOrNever) {
  const EventRun run = wait("recharge_doyen");
  recharge("pq648");
  EXPECT_EQ(ask("recharge_doyen.claim"), codeOf(doyenStillOpen));
  test.now = doyenCloses(run);
  recharge("pq648");  // too late to count
  ask("recharge_doyen.claim");
  EXPECT_EQ(ask("recharge_doyen.claim"), codeOf(awardClaimed));
  EXPECT_EQ(has(AwardType::Item, 31), 3);  // the third place, which needs 500 yuan
  EXPECT_EQ(client.request("recharge_doyen.list")["own"].integer(), 648);
  test.now = run.end;
  EXPECT_EQ(ask("recharge_doyen.claim"), codeOf(eventOver));
}

TEST_F(EventGames, AnInvestmentReturnsHalfAsMuchAgain) {
  wait("pendrask_treasury");
  give(AwardType::Diamond, 5000);
  EXPECT_EQ(ask("treasury.invest", "\"plan\":1"), codeOf(notRecharged));
  recharge("pq198");
  const int64_t before = has(AwardType::Diamond);
  ASSERT_EQ(ask("treasury.invest", "\"plan\":1"), 0);
  EXPECT_EQ(ask("treasury.invest", "\"plan\":1"), codeOf(planTaken));
  EXPECT_EQ(has(AwardType::Diamond), before - 1200 + 180);
  test.now += days(4), ask("state.refresh");
  test.now += days(20), ask("state.refresh");
  int64_t mailed = 0;
  for (const auto& [id, mail] : player.get<Mailbox>().mails) {
    if (mail.body == 6084) mailed += mail.awards.front().num;
  }
  EXPECT_EQ(mailed, 1800 - 180);
}

TEST_F(EventGames, LimitedTanksAreSoldOnceToEach) {
  wait("limit_time_sale");
  give(AwardType::OrangeIron, 3185 * 3);
  EXPECT_EQ(buy("limit_time_sale", 1, 2), codeOf(soldOut));
  EXPECT_EQ(buy("limit_time_sale", 1), 0);
  EXPECT_EQ(buy("limit_time_sale", 1), 2982);
  EXPECT_EQ(buy("limit_time_sale", 2), 0);
  EXPECT_EQ(has(AwardType::OrangeIron), 3185);
}

TEST_F(EventGames, OthersMayBuyTheLastTank) {
  wait("limit_time_sale");
  give(AwardType::OrangeIron, 3185);
  ask("test.sold", "\"offer\":1,\"count\":299");
  ask("state.refresh");
  const auto stock = [&] {
    const ShopVisit visit{shippedTables(), player, test.now};
    return Shop::find("limit_time_sale")->offer(visit, 1)->stock;
  };
  EXPECT_EQ(stock(), 1);
  ask("test.sold", "\"offer\":1,\"count\":1");
  EXPECT_EQ(buy("limit_time_sale", 1), codeOf(outOfStock));
  ask("state.refresh");
  EXPECT_EQ(stock(), 0);
}

TEST_F(EventGames, EachSpecialOfferHasItsDay) {
  wait("recharge_bonus");
  EXPECT_EQ(buy("recharge_bonus", 1), codeOf(shortOf(AwardType::Prestige)));
  give(AwardType::Prestige, 1000);
  EXPECT_EQ(buy("recharge_bonus", 1), codeOf(notRecharged));
  recharge("pq6");
  EXPECT_EQ(buy("recharge_bonus", 2), codeOf(notItsDay));
  EXPECT_EQ(buy("recharge_bonus", 1), 0);
  EXPECT_EQ(buy("recharge_bonus", 1), codeOf(soldOut));
  test.now += days(6);
  EXPECT_EQ(buy("recharge_bonus", 2), codeOf(itsDayIsOver));
  const int64_t before = has(AwardType::Prestige);
  EXPECT_EQ(buy("recharge_bonus", 7), 0);
  EXPECT_EQ(has(AwardType::Prestige), before - 1);
}

}  // namespace
