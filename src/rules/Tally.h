#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>

#include "rules/Acts.h"
#include "rules/Ids.h"
#include "rules/Player.h"
#include "rules/TimedEvent.h"

// Counts what a player does, from the acts that features announce.
//
//   tallyOf(player).total(Act::ChallengedArena)
//   tallyOf(player).today(Act::ChallengedArena, now, 5)            // since five o'clock
//   tallyOf(player).since(run, treasureHunt, Act::Recharged)       // in that run; 0 without one
//
// An act's `count` is added up: pieces, diamonds, or 1 for each time. Where it is a level or a
// place, the acts are counted, and `best` gives the highest level or the best place; 0 if there is
// none.
class Tally {
 public:
  static constexpr const char* section = "tally";

  int64_t total(Act act) const;
  int64_t best(Act act) const;
  int64_t today(Act act, Time now, int hour = 0) const;
  int64_t since(const std::optional<EventRun>& run, const TimedEvent& event, Act act) const;
  int64_t bestSince(const EventRun& run, const TimedEvent& event, Act act) const;

  // An act that is CountedApart also has a count for each `what`.
  int64_t since(const EventRun& run, const TimedEvent& event, Act act, int what) const;

  void count(const Tables& tables, const Player& player, Act act, int64_t count, int what,
             Time now);

  void fields(auto& f) { f("acts", acts_), f("events", events_); }

 private:
  enum class Key : int64_t {};  // an act, or an act with one `what`
  static Key keyOf(Act act, int what = 0);

  struct Count {
    int64_t sum = 0;
    int64_t best = 0;
    void add(Act act, int64_t count);
    void fields(auto& f) { f("sum", sum), f("best", best); }
  };
  struct Counts {
    Count all;
    std::map<int64_t, int64_t> hours;  // of the last 24 hours, so that a day may begin at any hour
    void fields(auto& f) { f("all", all), f("hours", hours); }
  };
  struct InRun {
    Period run = 0;
    std::map<Key, Count> acts;
    void fields(auto& f) { f("run", run), f("acts", acts); }
  };

  Count in(const EventRun& run, const TimedEvent& event, Act act, int what) const;

  std::map<Act, Counts> acts_;
  std::map<std::string, EachRun<InRun>> events_;
};
extern template struct SectionOf<Tally>;

// Whether an announcement's `count` may differ from 1: others are announced each time.
bool hasAmount(Act act);

inline const Tally& tallyOf(const Player& player) {
  return player.get<Tally>();
}

// Lets events count an act for each `what` as well. The feature that needs it declares one in its
// rules:
//   const CountedApart classics{Act::FoughtClassic};
class CountedApart {
 public:
  explicit CountedApart(Act act);
  static bool has(Act act);
};

// All tanks that a player ever had, also those that are gone by now.
struct Collection {
  static constexpr const char* section = "collection";
  bool begun = false;  // games of earlier versions have been completed (server/upgrade)
  std::set<TankId> tanks;
  void fields(auto& f) { f("begun", begun), f("tanks", tanks); }
};
extern template struct SectionOf<Collection>;

bool hadTank(const Player& player, TankId tank);
