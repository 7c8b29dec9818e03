#pragma once

#include <string>
#include <vector>

#include "rules/data/Tables.h"

// News for everybody's main city, a row of `broadcast`.
struct BroadcastModel {
  static constexpr const char* table = "broadcast";
  enum class Event : int {
    RecruitedTank = 3,
    BoughtInMarket = 9,
    DrewArenaCard = 21,
    FoundTreasure = 30
  };

  int id = 0;
  Event event{};
  int object = 0;       // the tank, or the offer
  std::string content;  // ColorMarkup

  static BroadcastModel read(const Record& r) {
    return {.id = r.id(),
            .event = r.integer<Event>("type"),
            .object = r.integer("params"),
            .content = r.text("content")};
  }
};

// One of them, as the server sends it.
struct Broadcast {
  static constexpr const char* channel = "system_broadcast";

  int id = 0;
  std::vector<std::string> parameters;
  void fields(auto& f) { f("id", id), f("parameters", parameters); }
};
