#pragma once

#include <string_view>

// When something waits for the player at a spot of `red_dot_position`. Each feature tells it in its
// own file; a spot with several rules is lit by any of them. Ladders (rules/Ladder.h) name their
// spot themselves.
//
//   const RedDotRule training{"mv_train", [] { return hasFinished(user().get<Training>()); }};
class RedDotRule {
 public:
  using Lit = bool (*)();
  RedDotRule(const char* key, Lit lit);
};

bool isLit(std::string_view key);
