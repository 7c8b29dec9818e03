#pragma once

#include <map>

#include "rules/TimedEvent.h"
#include "rules/data/Tables.h"

// Players may invest recharged diamonds and get half as many again, in ten daily parts.
struct TreasuryPlan {
  static constexpr const char* table = "pendrask_treasury";
  int id = 0;
  std::string name;
  int64_t price = 0;  // diamonds
  int64_t part = 0;   // diamonds paid each day
  static TreasuryPlan read(const Record& record);
};
constexpr int treasuryParts = 10;

struct PendraskTreasuryModel {
  static constexpr const char* section = "pendrask_treasury";
  struct Plan {
    DayNumber paid;  // day of the last part
    int parts = 0;   // paid so far
    void fields(auto& f) { f("paid", paid), f("parts", parts); }
  };
  Period run = 0;  // the run in which `plans` were taken
  std::map<int, Plan> plans;
  int64_t invested = 0;
  std::map<int, Plan> former;  // of the run before, in games of earlier versions
  void fields(auto& f) {
    f("run", run), f("plans", plans), f("invested", invested), f("former", former);
  }
};

extern const TimedEvent treasury;

// Diamonds recharged in this run and not yet invested.
int64_t investable(const Player& player, const EventRun& run);

constexpr Refusal planTaken{4252};
std::optional<Refusal> whyNotInvest(const Tables& tables, const Player& player,
                                    const TreasuryPlan& plan, Time now);
