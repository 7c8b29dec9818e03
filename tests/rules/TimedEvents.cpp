/*
 * Checks when timed events run and how a Tally counts acts within a day or a run. Two events made
 * for the tests get their dates from a calendar that the fixture writes: one returns every four
 * weeks, the other counts from the opening of a district. Only the first test looks at the shipped
 * calendar. Times are built from whole days plus hours, so that the edges of days and runs can be
 * hit to the second.
 */
#include "rules/TimedEvent.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <fstream>

#include "rules/Commander.h"
#include "rules/Tally.h"
#include "rules/data/Tables.h"
#include "tests/rules/Shipped.h"
#include "tests/server/TestFolder.h"

namespace {

// The acts in braces are those whose counts the rota is asked for by run. Both events also appear
// in TimedEvent::all(), which is why the check of shipped dates lets names with test_ pass.
const TimedEvent rota{"test_rota", {Act::Recharged, Act::FoughtWorldBoss}}, opening{"test_opening"};

struct TimedEvents : testing::Test {
  TimedEvents() {
    std::ofstream(folder / "event_calendar.json")
        << R"({"test_rota": {"from": 0, "start": 7, "length": 7, "period": 28},
               "test_opening": {"from": 1, "start": 2, "length": 3}})";
  }
  // Of the second week of four, on that day.
  static Time inRota(int day, int round = 100) { return startOfDay(4 + 28 * round + 7 + day); }

  TestFolder folder;
  // Built before the constructor's body writes the calendar, which works because the file is read
  // only at first use. Must stay declared after folder.
  Tables tables{{folder / "."}};
  Player player;
};

TEST_F(TimedEvents, HaveTheirDates) {
  // Checked both ways: dates without an event would do nothing, and an event without dates would
  // never run.
  const auto isKnown = [](const std::string& name) {
    return std::any_of(TimedEvent::all().begin(), TimedEvent::all().end(),
                       [&](auto* event) { return event->name() == name; });
  };
  for (const EventDates& dates : shippedTables().of<EventDates>()) {
    EXPECT_TRUE(isKnown(dates.id)) << "no event is called " << dates.id;
  }
  for (const TimedEvent* event : TimedEvent::all()) {
    EXPECT_TRUE(event->dates(shippedTables()) || event->name().starts_with("test_"))
        << event->name() << " never runs";
  }
}

TEST_F(TimedEvents, ComeRoundByTheCalendar) {
  EXPECT_FALSE(rota.run(tables, player, inRota(0) - 1));
  const auto run = rota.run(tables, player, inRota(0));
  EXPECT_EQ(run, (EventRun{inRota(0), inRota(7)}));
  // A run includes its start but not its end: the last second before day 7 still belongs to it,
  // day 7 itself doesn't.
  EXPECT_EQ(rota.run(tables, player, inRota(7) - 1), run);
  EXPECT_FALSE(rota.run(tables, player, inRota(7)));
  EXPECT_EQ(rota.run(tables, player, inRota(3, 101))->start, inRota(0, 101));
  // Counts days of the calendar, so one second before the start is still one day.
  EXPECT_EQ(rota.daysToNextRun(tables, player, inRota(0) - 1), 1);
  // The run ended after 7 of 28 days, so the next start is 21 days off.
  EXPECT_EQ(rota.daysToNextRun(tables, player, inRota(7)), 21);
}

TEST_F(TimedEvents, CountFromADistrictsOpening) {
  const Time opened = startOfDay(20000) + hours(15);
  EXPECT_FALSE(opening.run(tables, player, opened + days(2)));
  player.edit<Commander>().districtOpened = opened;
  // Counted from the day of the opening, not its hour: opened at 15:00 on day 20000 with a start
  // of 2 and a length of 3, it runs from midnight of day 20002 up to day 20005.
  const EventRun run{startOfDay(20002), startOfDay(20005)};
  EXPECT_EQ(opening.run(tables, player, opened + days(2)), run);
  // A district keeps its opening in another section than a player does, and the event must find
  // either.
  Sections district;
  district.edit<DistrictAge>().opened = opened;
  EXPECT_EQ(opening.run(tables, district, run.end - 1), run);
  EXPECT_FALSE(opening.run(tables, district, run.end));
}

TEST_F(TimedEvents, ActsAreCountedInAllByDayAndByRun) {
  Tally tally;
  const auto count = [&](Act act, int64_t number, Time now) {
    tally.count(tables, player, act, number, 0, now);
  };
  // 23:00 on the eve of the run. The three counts fall at 23:00, 2:00 and 6:00, on both sides of
  // midnight and of five o'clock.
  const Time night = inRota(0) - hours(1);
  count(Act::Recharged, 100, night);
  count(Act::Recharged, 20, night + hours(3));  // at two o'clock
  count(Act::Recharged, 3, night + hours(7));
  const Time noon = inRota(0) + hours(12);
  EXPECT_EQ(tally.total(Act::Recharged), 123);
  EXPECT_EQ(tally.today(Act::Recharged, noon), 23);
  // The last argument is the hour at which a day begins. With 5, noon sees only the 3 from six
  // o'clock, while two o'clock still belongs to the day before with its 100 + 20.
  EXPECT_EQ(tally.today(Act::Recharged, noon, 5), 3);
  EXPECT_EQ(tally.today(Act::Recharged, night + hours(3), 5), 120);
  EXPECT_EQ(tally.today(Act::Recharged, noon + days(1)), 0);
  const EventRun run = *rota.run(tables, player, noon);
  EXPECT_EQ(tally.since(run, rota, Act::Recharged), 23);

  for (const int place : {40, 7, 90}) count(Act::FoughtWorldBoss, place, noon);
  EXPECT_EQ(tally.total(Act::FoughtWorldBoss), 3);
  // For this act the number is a place, not an amount: three fights count as three, and the best
  // is the lowest place.
  EXPECT_EQ(tally.bestSince(run, rota, Act::FoughtWorldBoss), 7);

  // In the next run the count since its start begins anew, while the total goes on.
  count(Act::Recharged, 5, inRota(2, 101));
  EXPECT_EQ(tally.since(*rota.run(tables, player, inRota(2, 101)), rota, Act::Recharged), 5);
  EXPECT_EQ(tally.total(Act::Recharged), 128);
}

}  // namespace
