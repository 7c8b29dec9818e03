#pragma once

#include <optional>
#include <string>
#include <vector>

#include "rules/Acts.h"
#include "rules/EachRun.h"
#include "rules/ModuleType.h"
#include "rules/Player.h"
#include "rules/Refusal.h"
#include "rules/Time.h"

class Record;
class Tables;

// When an event runs: its row of `event_calendar`. Runs begin and end as the day turns.
struct EventDates {
  static constexpr const char* table = "event_calendar";

  enum class From : int {
    Calendar,  // Monday, the 5th of January 1970
    District,  // the day on which the player's district opened
    Role,      // the day on which the player's role was created
  };

  std::string id;  // the event's name
  std::string title;
  ModuleType module{};  // its screen
  int sort = 0;         // position in the events list
  int level = 0;        // lowest commander level that sees it in the events list
  bool paid = false;    // about real money: players who have recharged see it at any level
  From from{};
  int start = 0;   // first day, counted from `from`
  int length = 0;  // in days
  int period = 0;  // days from one run's start to the next one's; 0 if there is only one

  static EventDates read(const Record& record);
  // Whether the events list shows it to this player. It runs for everybody.
  bool isFor(const Player& player) const;
};

// One time that an event runs. Its start tells it from the others.
struct EventRun {
  Time start = 0;
  Time end = 0;  // the first second after it
  bool operator==(const EventRun&) const = default;
};

// What the players of a district share of its history.
struct DistrictAge {
  static constexpr const char* section = "age";
  Time opened = 0;
  void fields(auto& f) { f("opened", opened); }
};

// An event of the calendar. Each is declared in a file of its feature's rules:
//
//   const TimedEvent treasureHunt{"treasure_hunt", {Act::Recharged}};
//   if (const auto run = treasureHunt.run(tables, player, now)) ...
//
// The acts are those that Tally.h counts since each run began.
class TimedEvent {
 public:
  explicit TimedEvent(const char* name, std::vector<Act> counted = {});
  TimedEvent(const TimedEvent&) = delete;

  const std::string& name() const { return name_; }
  // Null for an event without a row, which never runs.
  const EventDates* dates(const Tables& tables) const;
  bool counts(Act act) const;

  // The present run, if there is one.
  std::optional<EventRun> run(const Tables& tables, const Player& player, Time now) const;
  std::optional<int64_t> daysToNextRun(const Tables& tables, const Player& player, Time now) const;
  // The present run for a whole district, for daily jobs; none for an event whose dates depend on
  // the role.
  std::optional<EventRun> run(const Tables& tables, const Sections& district, Time now) const;

  static const std::vector<const TimedEvent*>& all();

 private:
  std::string name_;
  std::vector<Act> counted_;
};

// What a player does in an event is a section of its own that names the run it belongs to:
//
//   struct Treasures {
//     static constexpr const char* section = "treasure_hunt";
//     Period run = 0;
//     int draws = 0;
//     void fields(auto& f) { f("run", run), f("draws", draws); }
//   };
//   stateOf<Treasures>(player, *run).draws
//
// With the next run it begins anew.
template <class State>
const State& stateOf(const Sections& owner, const EventRun& run) {
  return owner.get<EachRun<State>>().in(run.start);
}
template <class State>
State& editState(Sections& owner, const EventRun& run) {
  return owner.edit<EachRun<State>>().edit(run.start);
}

// The event ended while its screen was open.
constexpr Refusal eventOver{2803};
