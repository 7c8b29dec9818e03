#pragma once

#include "rules/mine/Mine.h"
#include "server/Request.h"

// Shared by raids on ordinary and on rare mines.

// Refuses the request unless the player has a mine.
void needMine(Request& request);

struct Raid {
  PlayerId raider{}, victim{};
  Time time = 0;
  FightId fight{};
  bool succeeded = false;
  int64_t loot = 0;  // in silver
  int rareMine = 0;
  bool isRevenge = false;
};
// Adds the raid to both players' reports. The victim may take revenge.
void tellOfRaid(Request& request, const Raid& raid);

// A computer commander of about this player's level, or PlayerId{}.
PlayerId rivalOf(Request& request, PlayerId player);
