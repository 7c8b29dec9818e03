#pragma once

#include <string>

#include "rules/Player.h"
#include "rules/Refusal.h"
#include "rules/Time.h"

// What a player thinks of a tank: one each, which a new one replaces.
struct Review {
  int64_t id = 0;
  PlayerId player{};
  std::string name;
  std::string district;  // where the player commands
  std::string text;
  Time time = 0;
  int64_t likes = 0;
  bool liked = false;  // by the player who reads it
  bool good = false;   // one of those that most readers like

  void fields(auto& f) {
    f("id", id), f("player", player), f("name", name), f("district", district), f("text", text);
    f("time", time), f("likes", likes), f("liked", liked), f("good", good);
  }
};

constexpr size_t longestReview = 60;  // characters, three lines of its row

constexpr Refusal reviewLiked{3211};
constexpr Refusal reviewGone{3212};
constexpr Refusal ownReview{3213};
constexpr Refusal reviewedTooOften{3214};
