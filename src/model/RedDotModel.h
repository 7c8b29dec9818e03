#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

// A red dot says that something can be had or fitted now that costs nothing which could be spent
// otherwise, as diamonds could and war souls' fragments couldn't, and it leads there: each screen
// on the way shows one too, down to the control that does it. Only a button that says "领取" needs
// none, since light passes over it. It asks the rule of the request that it leads to, and goes out
// once that is done.
//
// Each feature has its rules in its own file. The spot is a row of `red_dot_position`, the key of
// a card in the battle room, the name of an event, or any other name that a screen asks for. A spot
// with several rules is lit by any of them. Ladders (rules/Ladder.h) name their spot themselves.
//
//   const RedDotRule training{"mv_train", [] { return hasFinished(user().get<Training>()); }};
class RedDotRule {
 public:
  using Lit = bool (*)();
  RedDotRule(const char* spot, Lit lit);
  // A spot on the way to others is lit while one of them is.
  RedDotRule(const char* spot, std::initializer_list<const char*> beyond);
};

bool isLit(std::string_view spot);
std::vector<std::string> litSpots();
