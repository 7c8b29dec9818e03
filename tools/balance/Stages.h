#pragma once

#include <string>
#include <vector>

#include "tools/balance/Lives.h"

// What a scene of the campaign is like for people when they get there: the mean of several lives.
struct Welcome {
  SceneId scene{};
  double day = 0, level = 0, own = 0, enemy = 0;  // at its first stage; the power of both sides
  // Of a hundred first fights: how many are won. Every fifth stage is a stronghold; all but the
  // last stage are ordinary ones.
  double ordinary = 0, strongholds = 0, last = 0;
};
// They go as far as more than half of the lives.
std::vector<Welcome> welcomesOf(const Tables& tables, std::vector<const Biography*> lives);
void printStages(const Tables& tables, const std::vector<const Biography*>& lives);
// Every chapter is as hard as it should be for those who get there, and their first week has its
// defeats.
bool checkWelcomes(const Tables& tables, const std::vector<const Biography*>& lives);

// How often model players win each stage of another mode's table, such as "arena_checkpoint", at
// its level.
void printStages(const Tables& tables, const std::string& table);
// Who prepares can win every stage: the first scene with the first three tanks.
bool checkStages(const Tables& tables);
