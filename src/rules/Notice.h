#pragma once

#include <map>
#include <string>
#include <vector>

#include "rules/ModuleType.h"
#include "rules/Player.h"
#include "rules/Time.h"

// What happened to a commander meanwhile. Each kind has its icon in the main city.
enum class NoticeKind : int { Fight = 1, Legion, Plunder, Mine, News };

struct Notice {
  NoticeKind kind{};
  Time time = 0;
  int text = 0;  // a row of `langmail`
  std::vector<std::string> parameters;
  ModuleType leadsTo{};  // the screen where the player can respond
  int64_t fight = 0;     // the one it tells of, to be watched
  void fields(auto& f) {
    f("kind", kind), f("time", time), f("text", text), f("parameters", parameters);
    f("leadsTo", leadsTo), f("fight", fight);
  }
};

struct Notices {
  static constexpr const char* section = "notices";
  std::map<int64_t, Notice> unseen;  // the newest last
  int64_t last = 0;
  Time events = 0;  // the player knows of all events that began before
  void fields(auto& f) { f("unseen", unseen), f("last", last), f("events", events); }
};
constexpr size_t mostNotices = 50;
