#pragma once

#include <map>
#include <string>

#include "rules/TimedEvent.h"

// What all players of a district together have done or bought in an event. The district counts, and
// each player has a copy of it that follows as they ask for anything.
struct EventStock {
  static constexpr const char* section = "event_stock";

  struct Count {
    Period run = 0;
    int64_t count = 0;
    bool operator==(const Count&) const = default;
    void fields(auto& f) { f("run", run), f("count", count); }
  };
  std::map<std::string, EachRun<Count>> counts;

  int64_t in(const EventRun& run, const std::string& what) const {
    const auto found = counts.find(what);
    return found == counts.end() ? 0 : found->second.in(run.start).count;
  }
  void add(const EventRun& run, const std::string& what, int64_t more) {
    counts[what].edit(run.start).count += more;
  }
  void fields(auto& f) { f("counts", counts); }
};
