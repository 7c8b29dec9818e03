#pragma once

#include <string>

#include "rules/Player.h"
#include "rules/Refusal.h"
#include "rules/battle/Battle.h"

class Tables;

// An opponent drawn for a contest: weaker, a match, or stronger, and worth more points the stronger
// they are.
struct DuelOpponent {
  PlayerId player{};  // 0 for a made-up opponent
  std::string name;
  int head = 1, level = 1;
  int64_t power = 0;
  int points = 0;
  std::string district{};  // its name, in a contest of all districts
  void fields(auto& f) {
    f("player", player), f("name", name), f("head", head), f("level", level), f("power", power);
    f("points", points), f("district", district);
  }
};

constexpr int easyPoints = 10, evenPoints = 20, hardPoints = 30;

constexpr Refusal opponentChanged{4124};

// What a made-up opponent fields: tanks to their own taste, with the player's own mix of
// attributes, as power says little of penetration and morale.
Formation duelFormation(const Tables& tables, const DuelOpponent& opponent, const Formation& own);
