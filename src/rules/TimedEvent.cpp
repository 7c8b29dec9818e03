/*
 * Works out on which days a calendar event runs for a player or a district, and keeps the list of
 * all events. An event's name finds its row of dates; firstDay turns the row into a day number,
 * and runAt and nextStart do the rest in whole days, turning only a run's two ends back into
 * seconds. No state of a run is stored: each answer follows from the row, the two beginnings and
 * the time passed in.
 */
#include "rules/TimedEvent.h"

#include <algorithm>

#include "rules/Commander.h"
#include "rules/Recharge.h"
#include "rules/Registration.h"
#include "rules/data/Tables.h"

namespace {

constexpr int64_t firstMonday = 4;  // days after the first of January 1970

// A local static is built on first use, so events defined at namespace scope in other files can
// register whatever order those files are initialised in.
auto& events() {
  static std::vector<const TimedEvent*> all;
  return all;
}

struct Beginnings {
  Time district = 0, role = 0;  // 0 if unknown
};

Beginnings beginningsOf(const Player& player) {
  const auto& commander = player.get<Commander>();
  return {commander.districtOpened, commander.created};
}

std::optional<int64_t> firstDay(const EventDates& dates, const Beginnings& beginnings) {
  if (dates.from == EventDates::From::Calendar) return firstMonday + dates.start;
  const Time from =
      dates.from == EventDates::From::District ? beginnings.district : beginnings.role;
  // A beginning of 0 gives no first day, and the event then neither runs nor has a next start.
  if (from == 0) return std::nullopt;
  return dayOf(from) + dates.start;
}

std::optional<EventRun> runAt(const EventDates* dates, const Beginnings& beginnings, Time now) {
  if (!dates) return std::nullopt;
  const auto first = firstDay(*dates, beginnings);
  const int64_t today = dayOf(now);
  if (!first || today < *first) return std::nullopt;
  // Steps back from today to the latest start. With first day 10, period 7 and length 3, day 19
  // gives 19 - 9 % 7 = 17, a run that ends as day 20 begins.
  const int64_t start = dates->period ? today - (today - *first) % dates->period : *first;
  if (today >= start + dates->length) return std::nullopt;
  return EventRun{startOfDay(start), startOfDay(start + dates->length)};
}

std::optional<int64_t> nextStart(const EventDates* dates, const Beginnings& beginnings, Time now) {
  if (!dates) return std::nullopt;
  const auto first = firstDay(*dates, beginnings);
  const int64_t today = dayOf(now);
  if (!first || today < *first) return first;
  if (!dates->period) return std::nullopt;
  // The result lies after today even on a starting day: with first day 10 and period 7, day 17
  // gives 17 + 7 - 0 = 24.
  return today + dates->period - (today - *first) % dates->period;
}

}  // namespace

EventDates EventDates::read(const Record& r) {
  EventDates dates{.id = std::string(r.key()),
                   .title = r.text("title"),
                   .module = r.integer<ModuleType>("module"),
                   .sort = r.integer("sort"),
                   .level = r.integer("level"),
                   .paid = r.integer<bool>("paid"),
                   .from = r.integer<From>("from"),
                   .start = r.integer("start"),
                   .length = r.integer("length"),
                   .period = r.integer("period")};
  // runAt looks at the latest start alone, so a run must be over when the next begins. A period
  // equal to the length passes: such runs follow each other without a gap.
  if (dates.length < 1 || (dates.period != 0 && dates.period < dates.length)) {
    throw DataError("event_calendar: the runs of " + dates.id + " overlap or never begin");
  }
  return dates;
}

bool EventDates::isFor(const Player& player) const {
  return player.get<Commander>().level >= level || (paid && player.get<Recharges>().diamonds > 0);
}

TimedEvent::TimedEvent(const char* name, std::vector<Act> counted)
    : name_(name), counted_(std::move(counted)) {
  // The list keeps this address, so an event must live as long as the list is used.
  insertSorted(events(), this, &TimedEvent::name);
}

const std::vector<const TimedEvent*>& TimedEvent::all() {
  return events();
}

const EventDates* TimedEvent::dates(const Tables& tables) const {
  return tables.of<EventDates>().find(name_);
}

bool TimedEvent::counts(Act act) const {
  return std::find(counted_.begin(), counted_.end(), act) != counted_.end();
}

std::optional<EventRun> TimedEvent::run(const Tables& tables, const Player& player,
                                        Time now) const {
  return runAt(dates(tables), beginningsOf(player), now);
}

std::optional<int64_t> TimedEvent::daysToNextRun(const Tables& tables, const Player& player,
                                                 Time now) const {
  const auto start = nextStart(dates(tables), beginningsOf(player), now);
  return start ? std::optional(*start - dayOf(now)) : std::nullopt;
}

std::optional<EventRun> TimedEvent::run(const Tables& tables, const Sections& district,
                                        Time now) const {
  // The role's beginning stays 0 here, which firstDay takes as unknown.
  return runAt(dates(tables), {.district = district.get<DistrictAge>().opened}, now);
}
