#pragma once

#include <string>

class Tables;

// How often model players win the campaign's stages: the mean over a scene, and its hardest one.
void printStages(const Tables& tables);
// The same for each stage of another mode's table, such as "arena_checkpoint", at its level.
void printStages(const Tables& tables, const std::string& table);
// The first chapter can be won with the first three tanks, and no stage is ever impossible.
bool checkStages(const Tables& tables);
