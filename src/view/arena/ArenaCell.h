#pragma once

#include <functional>

#include "rules/contest/Arena.h"
#include "view/BaseItem.h"

constexpr int kArenaPlace = 4021;  // row of the text for a place

// An opponent whom the player may challenge in the arena.
class ArenaCell : public BaseItem {
 public:
  ArenaCell(const ArenaOpponent& opponent, std::function<void()> challenge);
};
