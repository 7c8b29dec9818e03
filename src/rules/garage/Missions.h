#pragma once

#include <string>
#include <vector>

#include "rules/AwardEntry.h"
#include "rules/Player.h"
#include "rules/Refusal.h"
#include "rules/Time.h"
#include "rules/data/Record.h"

// Missions that other commanders offer. They take hours; one runs at a time.
constexpr size_t missionsOffered = 2;

struct Mission {
  static constexpr const char* table = "reward";
  int id = 0;
  std::string title, commander, briefing;
  int quality = 0;
  Time length = 0;
  int weight = 0;
  int64_t diamonds = 0;
  int64_t exploits = 0;
  static Mission read(const Record& record);
};

// Intelligence for a running mission: it costs a price and raises the exploits, not the diamonds.
struct IntelligenceBonus {
  static constexpr const char* table = "reward_intell_plus";
  int id = 0;
  int percent = 0;
  int weight = 0;
  static IntelligenceBonus read(const Record& r) {
    return {r.id(), r.integer("plus"), r.integer("weight")};
  }
};
struct IntelligenceText {
  static constexpr const char* table = "reward_intell_content";
  int id = 0;
  std::string text;
  static IntelligenceText read(const Record& r) { return {r.id(), r.text("content")}; }
};
struct IntelligencePrice {
  static constexpr const char* table = "reward_intell_consume";
  int id = 0;
  AwardEntry price;
  static IntelligencePrice read(const Record& r) {
    return {r.id(), {r.integer<int64_t>("param"), r.integer<AwardType>("type"), 0}};
  }
};

struct MissionState {
  static constexpr const char* section = "missions";
  std::vector<int> offered;
  int running = 0;
  Deadline end;
  int intelligence = 0;  // on offer for the running mission
  bool hasBought = false;
  void fields(auto& f) {
    f("offered", offered), f("running", running), f("end", end);
    f("intelligence", intelligence), f("hasBought", hasBought);
  }
};

// What missions and military ranks pay, and studies and promotions cost.
struct Exploits {
  static constexpr const char* section = "exploits";
  int64_t held = 0;
  void fields(auto& f) { f("held", held); }
};
extern template struct SectionOf<Exploits>;

constexpr Refusal missionNotOffered{2708};
constexpr Refusal missionRuns{2709};
constexpr Refusal noMissionDone{2710};
constexpr Refusal noIntelligence{2711};

int64_t exploitsOf(const Mission& mission, const IntelligenceBonus* bonus);
