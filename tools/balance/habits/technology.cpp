/*
 * Activates what it can, then researches whichever technology is lowest, so that levels rise
 * evenly. Once the lowest has reached the cap for the player's level, `arm` takes over.
 */
#include "rules/garage/Technology.h"

#include <algorithm>

#include "rules/Commander.h"
#include "rules/data/Tables.h"
#include "rules/garage/Armament.h"
#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

const Technology* lowest(const Life& life) {
  const Technology* lowest = nullptr;
  const auto levelOf = [&](const Technology& technology) {
    return researchOf(life.player(), technology.id).level;
  };
  for (const Technology& technology : life.tables().of<Technology>()) {
    // Level 0 is left out. If nothing is above it the result is null, which `research` must test
    // before use.
    if (levelOf(technology) == 0) continue;
    if (!lowest || levelOf(technology) < levelOf(*lowest)) lowest = &technology;
  }
  return lowest;
}

// With the books that no technology can take.
void arm(Life& life) {
  for (const auto kind : {ArmamentKind::Force, ArmamentKind::Precision}) {
    // Large batches go first: if 17 were allowed in all, they would go as 10, 5, 1, 1.
    for (const int count : {10, 5, 1}) {
      while (!whyNotArm(life.tables(), life.player(), kind, 1, count, life.now())) {
        if (!life.request("armament.arm", {{"kind", kind}, {"mode", 1}, {"count", count}})) return;
        const ArmedValues& change = armamentOf(life.player(), kind).change;
        // No value may fall: a change of 3, 0, 2 passes, one of 3, -1, 9 does not.
        const bool rises =
            std::all_of(change.begin(), change.end(), [](int64_t value) { return value >= 0; });
        if (rises && !whyNotReplace(armamentOf(life.player(), kind))) {
          life.request("armament.replace", {{"kind", kind}});
        }
      }
    }
  }
}

void research(Life& life) {
  for (const Technology& technology : life.tables().of<Technology>()) {
    if (!whyNotActivate(life.player(), technology)) {
      life.request("technology.activate", {{"technology", technology.id}});
    }
  }
  const Technology* next = lowest(life);
  if (!next) return;
  while (!whyNotResearch(life.player(), *next, life.now())) {
    if (!life.request("technology.research", {{"technology", next->id}})) return;
    // Chosen again after each step, as the one just researched may no longer be the lowest.
    next = lowest(life);
  }
  // With the lowest at the cap, no other active technology is below it either.
  if (researchOf(life.player(), next->id).level >= technologyLevelCap(life.level())) arm(life);
}

const Habit technology{"technology", When::Strengthen, research};

}  // namespace
