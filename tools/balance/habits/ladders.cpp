/*
 * Walks the rungs of each ladder and claims the awards that whyNotClaim lets through.
 */
#include "rules/Ladder.h"
#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

// Every award that waits, on whatever ladder.
void claim(Life& life) {
  for (const AnyLadder* ladder : AnyLadder::all()) {
    const char* name = ladder->terms().name;
    for (const Rung& rung : ladder->rungs(life.tables(), life.player(), life.now())) {
      // Asked for each rung just before its claim, so that earlier claims are taken into account.
      if (!whyNotClaim(life.tables(), life.player(), *ladder, rung.id, life.now())) {
        life.request("award.claim", {{"ladder", name}, {"row", rung.id}, {"choice", 0}});
      }
    }
  }
}

const Habit ladders{"ladders", When::Gather, claim};

}  // namespace
