/*
 * Plays timed events against a test server with the shipped tables. One test goes through 366 days
 * and claims the awards on each run's last day, another tries claims and purchases at the moment a
 * run ends, and a third asks the calendar alone how many events run at once. Requests added here
 * change the player from inside the server. An event that needs more than its counted acts has an
 * EventPlay, which enters itself in a shared map and is looked up by name. Each day progress is
 * compared first, then acts are announced, then awards claimed.
 */
#include "EventYear.h"

#include <gmock/gmock.h>

#include <map>

#include "rules/Offer.h"
#include "rules/campaign/Campaign.h"
#include "rules/contest/Olympics.h"
#include "rules/contest/PowerContest.h"
#include "rules/event/DrawEvent.h"
#include "server/Request.h"
#include "tests/server/Acts.h"

namespace {

constexpr int64_t plenty = 1'000'000, often = 200;

// The map is built on the first call, so an EventPlay in another source file can register while
// globals are still being set up, whichever file comes first.
auto& plays() {
  static std::map<std::string, EventPlay::Play> all;
  return all;
}

const Feature means{{"test.acts",
                     [](Request& request) {
                       for (const TimedEvent* event : TimedEvent::all()) {
                         // A name that matches no event announces nothing and still succeeds.
                         if (event->name() != request.arg<std::string>("event")) continue;
                         // SpentEnergy is taken for the last act; one declared after it would not
                         // be announced.
                         for (int act = 0; act <= static_cast<int>(Act::SpentEnergy); ++act) {
                           // LoggedIn is left out even where an event counts it, so this request
                           // adds no logins.
                           if (Act(act) == Act::LoggedIn || !event->counts(Act(act))) continue;
                           request.announce(Act(act), 1);  // a first place, where it is a place
                           announceMany(request, Act(act), hasAmount(Act(act)) ? plenty : often);
                         }
                       }
                       return Outcome{};
                     }},
                    {"test.campaign",
                     [](Request& request) {
                       request.player().edit<CampaignProgress>().cleared = CheckpointId{964};
                       return Outcome{};
                     }},
                    {"test.power",
                     [](Request& request) {
                       // value() needs a contest that is running now. The year's loop ensures that
                       // by calling a play just on days when its event runs.
                       const auto run =
                           powerContest.run(request.tables(), request.player(), request.now());
                       editState<PowerContest>(request.player(), run.value()).best = plenty;
                       return Outcome{};
                     }},
                    {"test.wealth", [](Request& request) {
                       request.credit(request.playerId(), {{plenty, AwardType::Diamond, 0}});
                       return Outcome{};
                     }}};

// Creating the object is what registers the play. Its lambda can't capture anything, because Play
// is a plain function pointer.
const EventPlay racing{"heroic_racing", [](EventYear& year) { year.request("test.campaign"); }};
const EventPlay contest{"power_contest", [](EventYear& year) { year.request("test.power"); }};

bool isTested(const TimedEvent& event) {
  return !event.name().starts_with("test_");
}

// Ladders belong to an event by its address, not by its name.
std::vector<const AnyLadder*> laddersOf(const TimedEvent& event) {
  std::vector<const AnyLadder*> own;
  for (const AnyLadder* ladder : AnyLadder::all()) {
    if (ladder->terms().event == &event) own.push_back(ladder);
  }
  return own;
}

struct Started {
  // Counts the first days met, and also a run that was already going on when the year began.
  int runs = 0;
  std::map<std::string, std::vector<int64_t>> progress;  // as the first one began
};

}  // namespace

// A second play for the same event replaces the first.
EventPlay::EventPlay(const char* event, Play play) {
  plays()[event] = play;
}

// Moves on at least to noon tomorrow, even if the event runs today. From 20:00 on day 5 it goes to
// noon on day 6; if the event doesn't run then and the next run is 3 days off, it goes to noon on
// day 9. An unknown name, or an event with no further run, throws.
EventRun waitFor(std::string_view name, TestServer& test, TestClient& client) {
  const auto& all = TimedEvent::all();
  const auto found = std::ranges::find(all, name, &TimedEvent::name);
  if (found == all.end()) throw std::runtime_error("no event is called " + std::string(name));
  const TimedEvent& event = **found;
  // Reads the clock anew on each call, so the same lambda serves before and after the jump.
  const auto run = [&] { return event.run(shippedTables(), client.player, test.now); };
  test.now = startOfDay(dayOf(test.now) + 1, 12);
  if (!run()) {
    const auto left = event.daysToNextRun(shippedTables(), client.player, test.now);
    if (!left) throw std::runtime_error(event.name() + " doesn't run again: see event_calendar");
    test.now += days(*left);
  }
  client.request("state.refresh");
  return run().value();
}

int EventYear::request(const std::string& name, const std::string& arguments) {
  return TestClient::code(client.request(name, arguments));
}

// Adding a whole day keeps the hour. The refresh follows the jump, so it is the first request of
// the new day.
void EventYear::nextDay() {
  test.now += days(1);
  request("state.refresh");
}

TEST(EventYear, EachEventStartsAnewIsPlayedToItsLastAwardAndEnds) {
  EventYear year;
  const Tables& tables = shippedTables();
  std::map<const TimedEvent*, Started> events;
  for (int day = 0; day < 366; ++day, year.nextDay()) {
    const Time now = year.test.now;
    year.request("test.wealth");
    for (const TimedEvent* event : TimedEvent::all()) {
      const auto run = event->run(tables, year.player, now);
      if (!run || !isTested(*event)) continue;
      SCOPED_TRACE(event->name() + " on day " + std::to_string(day));
      Started& started = events[event];
      const bool isFirstDay = dayOf(run->start) == dayOf(now);
      // A run that began before day 0 has no first day in this loop, so it is counted when first
      // met: runs goes from 0 to 1 and stays there until another run begins.
      if (isFirstDay || started.runs == 0) ++started.runs;
      for (const AnyLadder* ladder : laddersOf(*event)) {
        // Progress is comparable just on a run's first day, before its acts are announced below.
        if (!isFirstDay) break;
        std::vector<int64_t> progress;
        for (const Rung& rung : ladder->rungs(tables, year.player, now)) {
          EXPECT_FALSE(rung.claimed) << ladder->terms().name << ' ' << rung.id;
          progress.push_back(rung.progress.have);
        }
        // emplace stores the first run's figures and leaves them alone later. If the first began
        // with 0, 0 and the next begins with 5, 0, something was carried over and the comparison
        // fails.
        const auto [first, isNew] = started.progress.emplace(ladder->terms().name, progress);
        EXPECT_EQ(first->second, progress) << ladder->terms().name << " has kept something";
      }

      year.request("test.acts", "\"event\":\"" + event->name() + '"');
      if (const auto play = plays().find(event->name()); play != plays().end()) play->second(year);
      // A run's end is the first moment outside it. One that ends at midnight as day 8 begins has
      // its last day on day 7, hence the one taken off.
      if (dayOf(run->end - 1) != dayOf(now)) continue;
      for (const AnyLadder* ladder : laddersOf(*event)) {
        for (const Rung& rung : ladder->rungs(tables, year.player, now)) {
          if (rung.claimed) continue;
          EXPECT_EQ(year.request("award.claim",
                                 "\"ladder\":\"" + std::string(ladder->terms().name) +
                                     "\",\"row\":" + std::to_string(rung.id) + ",\"choice\":0"),
                    0)
              << ladder->terms().name << ' ' << rung.id;
        }
      }
    }
  }
  for (const TimedEvent* event : TimedEvent::all()) {
    if (!isTested(*event)) continue;
    // Looking up an event that was not met creates an entry with 0 runs, which fails here as it
    // should.
    EXPECT_GT(events[event].runs, 0) << event->name() << " never ran";
  }
}

// Whoever has an event's screen open at midnight may still press its buttons.
TEST(EventYear, WhatHasJustEndedGivesNothing) {
  EventYear year;
  const Tables& tables = shippedTables();
  constexpr Time last = TestServer::firstTime + days(366);
  // emplace keeps the earliest end, since the days are gone through in order. The server's clock
  // stands still meanwhile.
  std::map<const TimedEvent*, Time> ends;  // of each one's first run
  for (Time now = TestServer::firstTime; now < last; now += days(1)) {
    for (const TimedEvent* event : TimedEvent::all()) {
      const auto run = event->run(tables, year.player, now);
      if (run && run->end < last && isTested(*event)) ends.emplace(event, run->end);
    }
  }
  // Sorted by time, so the clock moves forward from one end to the next, and events that end
  // together are tried together.
  std::map<Time, std::vector<const TimedEvent*>> ending;
  for (const auto& [event, end] : ends) ending[end].push_back(event);
  int refused = 0;
  for (const auto& [end, events] : ending) {
    year.test.now = end - 1;
    year.request("test.wealth");
    // Collected while the events still run, and sent once they have ended.
    std::vector<std::pair<std::string, std::string>> pressed;
    for (const TimedEvent* event : events) {
      const std::string name = "\"event\":\"" + event->name() + '"';
      year.request("test.acts", name);
      const ShopVisit visit{tables, year.player, year.test.now};
      for (const AnyLadder* ladder : laddersOf(*event)) {
        for (const Rung& rung : ladder->rungs(tables, year.player, year.test.now)) {
          pressed.emplace_back("award.claim", "\"ladder\":\"" + std::string(ladder->terms().name) +
                                                  "\",\"row\":" + std::to_string(rung.id));
        }
      }
      for (const Shop* shop : Shop::all()) {
        if (shop->terms().event != event) continue;
        for (const Offer& offer : shop->offers(visit)) {
          pressed.emplace_back("offer.buy", "\"shop\":\"" + std::string(shop->terms().name) +
                                                "\",\"offer\":" + std::to_string(offer.id));
        }
      }
      if (DrawEvent::find(event->name())) pressed.emplace_back("event.draw", name + ",\"count\":1");
    }
    year.test.now = end;
    for (const auto& [request, arguments] : pressed) {
      // A refusal must have a code of its own: 0 would mean that something was given, and
      // serverFault that the request broke down.
      EXPECT_THAT(year.request(request, arguments),
                  testing::AllOf(testing::Ne(0), testing::Ne(codeOf(serverFault))))
          << request << ' ' << arguments;
      ++refused;
    }
    for (const std::string& request : Feature::names()) {
      if (request.starts_with("test.") || request.starts_with("account.")) continue;
      EXPECT_NE(year.request(request, R"("count":1,"mine":1,"plan":1,"opponent":0)"),
                codeOf(serverFault))
          << request;
    }
  }
  // Without this the test would pass even if hardly any button had been found.
  EXPECT_GT(refused, 100);
}

// A week holds two or three events, and one at most that is about recharging.
TEST(EventYear, TheRotaIsNeverCrowded) {
  const Tables& tables = shippedTables();
  const Player player;
  // Day 0 was a Thursday, so day 4 is a Monday. One whole period is added below: 4 + 336 = 340 is
  // a Monday too, because 336 is 48 weeks.
  constexpr int64_t monday = 4;   // the first after the first of January 1970
  constexpr int period = 48 * 7;  // of the whole rota
  std::vector<std::vector<std::string>> rota(period);
  for (int day = 0; day < period; ++day) {
    int recharging = 0;
    for (const TimedEvent* event : TimedEvent::all()) {
      const EventDates* dates = event->dates(tables);
      if (!dates || dates->module == ModuleType::None || dates->period == 0) continue;
      if (dates->from != EventDates::From::Calendar || event == &olympicBreak) continue;
      if (!event->run(tables, player, startOfDay(monday + period + day))) continue;
      rota[day].push_back(event->name());
      recharging += event->counts(Act::Recharged);
    }
    EXPECT_LE(recharging, 1) << "on day " << day << ": " << testing::PrintToString(rota[day]);
  }
  // Gathered before the assertions, as the first that fails ends the test and its message needs
  // the whole list.
  std::string room;
  for (int day = 0; day < period; day += 7) {
    if (rota[day].size() < 3) room += ' ' + std::to_string(day);
  }
  for (int day = 0; day < period; ++day) {
    ASSERT_THAT(rota[day], testing::SizeIs(testing::AllOf(testing::Ge(2), testing::Le(3))))
        << "on day " << day << ": two or three events run at a time. With a `period` of " << period
        << ", event_calendar has room from a `start` of" << room;
  }
}
