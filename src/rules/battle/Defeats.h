#pragma once

#include <map>

#include "rules/Player.h"
#include "rules/Time.h"
#include "rules/battle/FightRecord.h"

// Some fights can be repeated at once after a defeat. A red dot that sent the player back to them
// would never go out: it waits for a victory or the next day.
struct Defeats {
  static constexpr const char* section = "defeats";

  std::map<BattleType, DayNumber> days;  // of the modes whose last fight was lost

  void fields(auto& f) { f("days", days); }
};

inline bool hasLostToday(const Player& player, BattleType mode, Time now) {
  const auto& days = player.get<Defeats>().days;
  const auto day = days.find(mode);
  return day != days.end() && isToday(day->second, now);
}
