#pragma once

#include "rules/mine/Mine.h"
#include "server/Request.h"

// What the raids on ordinary and on rare mines share.

// Throws the refusal of whoever hasn't come that far.
void needMine(Request& request);

struct Raid {
  PlayerId raider{}, victim{};
  Time time = 0;
  FightId fight{};
  bool succeeded = false;
  int64_t silver = 0;  // that changed hands
  int rareMine = 0;
  bool isRevenge = false;
};
// Both sides remember it, and the victim may take revenge.
void tellOfRaid(Request& request, const Raid& raid);

// A computer commander of about this player's level; nobody if there is none.
PlayerId rivalOf(Request& request, PlayerId player);
