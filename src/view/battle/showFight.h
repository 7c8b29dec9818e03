#pragma once

#include <functional>
#include <string>
#include <vector>

#include "service/Requests.h"

// A way on from the result page: a button of that name.
struct FightHelp {
  std::string name;
  std::function<void()> open;
};

struct FightEnding {
  // Up to two lines, for a fight without a winner, such as "造成伤害 862万". The plain end page
  // shows them in place of victory or defeat.
  std::vector<std::string> lines = {};
  // A further gain of a victory, such as "排名升至第12名".
  std::string gain = {};
  // Called after the battle's screen has closed, when the screen that asked for the fight is on top
  // again.
  std::function<void()> leave = {};
  // Offered after a defeat.
  std::vector<FightHelp> help = {};
  // The same mode's next fight, offered after a victory, on the plain end page, and after a defeat
  // if it is `another` opponent's. Its own showFight() closes the pages of this one.
  FightHelp next = {};
  bool another = false;
};

// Plays the fight that the server answered (fightOut() in server/battle/Fights.h), in whatever
// mode, and shows what it brought: awards, experience, supplies to be claimed.
//
//   request_ = requests().send("arena.challenge", {{"place", 7}},
//                              [](const Reply& reply) { showFight(reply); });
void showFight(const Reply& reply, FightEnding ending = {});

// Plays an earlier fight again, by its number. Of one by other rules or tables only the result is
// told.
PendingReply watchFight(int64_t fight);
