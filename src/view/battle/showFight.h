#pragma once

#include <functional>
#include <string>
#include <vector>

#include "service/Requests.h"

struct FightEnding {
  // Up to two, for a fight that nobody wins or loses: "造成伤害 862万". The plain end page shows
  // them in place of victory or defeat.
  std::vector<std::string> lines = {};
  // What a victory brought besides: "排名升至第12名".
  std::string gain = {};
  // After the battle's screen has closed, and the one that asked for the fight is there again.
  std::function<void()> leave = {};
};

// Plays the fight that the server answered (fightOut() in server/battle/Fights.h), in whatever
// mode, and shows what it brought: awards, experience, supplies to be claimed.
//
//   request_ = requests().send("arena.challenge", {{"place", 7}},
//                              [](const Reply& reply) { showFight(reply); });
void showFight(const Reply& reply, FightEnding ending = {});

// Plays an earlier fight again, by its number.
PendingReply watchFight(int64_t fight);
