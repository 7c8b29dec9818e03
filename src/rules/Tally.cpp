/*
 * Books each announced act twice: under the act itself, for totals and the hours of the last day,
 * and under every timed event that counts it and has a run for the player. count() writes both,
 * and the queries look them up without creating entries. measureOf decides whether an act's number
 * is summed or only compared for the best one. Counts for a single `what` need a CountedApart for
 * that act; keyOf throws without it.
 */
#include "rules/Tally.h"

#include <algorithm>
#include <numeric>
#include <stdexcept>

#include "rules/Holdings.h"

template struct SectionOf<Tally>;
template struct SectionOf<Collection>;

namespace {

enum class Measure { Times, Amount, Level, Place };

// What the `count` of an act means.
Measure measureOf(Act act) {
  switch (act) {
    case Act::LevelReached:
    case Act::Promoted:
      return Measure::Level;
    case Act::ReachedArenaPlace:
    case Act::FoughtWorldBoss:
      return Measure::Place;
    case Act::FoughtCheckpoint:
    case Act::DecomposedTank:
    case Act::RecruitedInField:
    case Act::RecruitedOnLine:
    case Act::GainedTank:
    case Act::GainedEquip:
    case Act::UsedItem:
    case Act::Recharged:
    case Act::SpentDiamonds:
    case Act::DrewCrew:
    case Act::BoughtGoods:
    case Act::SpentEnergy:
      return Measure::Amount;
    // A new act lands here until it gets a case above, and count() then throws for any number but
    // 1.
    default:
      return Measure::Times;
  }
}

auto& countedApart() {
  // Built at the first call, because CountedApart constants in other files may register before
  // this file's own statics would be ready.
  static std::set<Act> acts;
  return acts;
}

int64_t hourNumber(Time time) {
  return time / hours(1);
}

// Gives a copy, or an empty value for a missing key, so a const query never adds an entry.
template <class Map>
typename Map::mapped_type find(const Map& map, const typename Map::key_type& key) {
  const auto place = map.find(key);
  return place == map.end() ? typename Map::mapped_type{} : place->second;
}

}  // namespace

Tally::Key Tally::keyOf(Act act, int what) {
  if (what != 0 && !CountedApart::has(act)) {
    throw std::logic_error("nobody had act " + std::to_string(int(act)) + " counted apart");
  }
  // What 12 of act 7 gives 12007. Keys stay distinct as long as act numbers are below 1000, and
  // `what` is widened first so that a large id can't overflow an int.
  return Key{int64_t{what} * 1000 + static_cast<int>(act)};
}

bool hasAmount(Act act) {
  return measureOf(act) != Measure::Times;
}

void Tally::Count::add(Act act, int64_t count) {
  const Measure measure = measureOf(act);
  sum += measure == Measure::Amount ? count : 1;
  if (measure == Measure::Level) best = std::max(best, count);
  // The lowest place is the best, but 0 stands for none: places 8, 3, 5 leave 3, and a count of 0
  // adds to the sum without touching `best`.
  if (measure == Measure::Place && count > 0) best = best ? std::min(best, count) : count;
}

void Tally::count(const Tables& tables, const Player& player, Act act, int64_t count, int what,
                  Time now) {
  // add() would book 1 whatever the number was, so a wrong announcement would otherwise go
  // unnoticed.
  if (!hasAmount(act) && count != 1) {
    throw std::logic_error("act " + std::to_string(int(act)) + " is counted by its times");
  }
  Counts& counts = acts_[act];
  const int64_t before = counts.all.sum;
  counts.all.add(act, count);
  // Hours that are further ahead were counted by a wrong clock.
  std::erase_if(counts.hours, [last = hourNumber(now)](auto& hour) {
    // In hour 100 this keeps hours 77 to 101: the present one, the 23 before it, and one ahead for
    // a clock that was set back a little.
    return hour.first <= last - 24 || hour.first > last + 1;
  });
  // The growth of the sum, not `count`, since a level or a place adds only 1.
  counts.hours[hourNumber(now)] += counts.all.sum - before;
  for (const TimedEvent* event : TimedEvent::all()) {
    if (!event->counts(act)) continue;
    const auto run = event->run(tables, player, now);
    if (!run) continue;
    InRun& inRun = events_[event->name()].edit(run->start);
    inRun.acts[keyOf(act)].add(act, count);
    // Booked in addition to the act's own key, which therefore holds the sum over every `what`.
    if (what != 0 && CountedApart::has(act)) inRun.acts[keyOf(act, what)].add(act, count);
  }
}

int64_t Tally::total(Act act) const {
  return find(acts_, act).all.sum;
}

int64_t Tally::best(Act act) const {
  return find(acts_, act).all.best;
}

int64_t Tally::today(Act act, Time now, int hour) const {
  const auto counts = acts_.find(act);
  if (counts == acts_.end()) return 0;
  // Days turn on a full hour, so the day's start falls exactly on a bucket. For day 100 turning at
  // five it is 100 * 24 - 3 = 2397. Buckets ahead of the present hour are left out below.
  const int64_t first = hourNumber(startOfDay(dayOf(now, hour), hour));
  const auto& counted = counts->second.hours;
  return std::accumulate(counted.lower_bound(first), counted.upper_bound(hourNumber(now)),
                         int64_t{0}, [](int64_t sum, auto& hour) { return sum + hour.second; });
}

Tally::Count Tally::in(const EventRun& run, const TimedEvent& event, Act act, int what) const {
  // A plain 0 would look like a player who has done nothing yet, so asking an event for an act it
  // doesn't count is an error.
  if (!event.counts(act)) {
    throw std::logic_error(event.name() + " doesn't count act " + std::to_string(int(act)));
  }
  const auto counts = events_.find(event.name());
  if (counts == events_.end()) return {};
  return find(counts->second.in(run.start).acts, keyOf(act, what));
}
int64_t Tally::since(const std::optional<EventRun>& run, const TimedEvent& event, Act act) const {
  return run ? in(*run, event, act, 0).sum : 0;
}
int64_t Tally::since(const EventRun& run, const TimedEvent& event, Act act, int what) const {
  return in(run, event, act, what).sum;
}
int64_t Tally::bestSince(const EventRun& run, const TimedEvent& event, Act act) const {
  return in(run, event, act, 0).best;
}

CountedApart::CountedApart(Act act) {
  countedApart().insert(act);
}

bool CountedApart::has(Act act) {
  return countedApart().contains(act);
}

// What somebody owns counts as well, however they came by it.
bool hadTank(const Player& player, TankId tank) {
  return player.get<Collection>().tanks.contains(tank) || player.get<Garage>().tanks.contains(tank);
}
