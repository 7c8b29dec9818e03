/*
 * Fires at the gunner training only while the next shot costs nothing.
 */
#include "rules/event/GunnerTraining.h"

#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

void fire(Life& life) {
  if (whyNotFire(life.tables(), life.player(), life.now())) return;
  // The check above must come first: value() needs a run to be there.
  const EventRun run = gunnerTraining.run(life.tables(), life.player(), life.now()).value();
  if (priceOfShot(stateOf<GunnerShots>(life.player(), run), life.now()) == 0) {
    life.request("gunner_train.fire");
  }
}

const Habit training{"gunner training", When::Gather, fire};

}  // namespace
