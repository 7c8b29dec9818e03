#pragma once

#include <optional>
#include <string>
#include <vector>

#include "rules/battle/FightRecord.h"
#include "rules/data/Record.h"

// What the attacker may tell others about a finished fight, a row of `fight_report_share`.
struct FightReport {
  static constexpr const char* table = "fight_report_share";

  int id;
  std::string won, lost;  // markup; empty: nothing to tell
  int channel;            // of the chat: 1 for all, 2 for the legion

  static FightReport read(const Record& record);
};

struct SharedReport {
  std::string markup;
  std::vector<std::string> parameters;
  int channel;
};
// None if fights of this kind or outcome aren't shared.
std::optional<SharedReport> reportOf(const Tables& tables, const FightRecord& fight, bool won);
