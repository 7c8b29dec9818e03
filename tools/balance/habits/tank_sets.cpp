/*
 * Raises the tank sets in table order, each as far as whyNotRaiseSet allows. A refused request
 * ends the habit for the remaining sets too.
 */
#include "rules/garage/TankSet.h"

#include "rules/data/Tables.h"
#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

void raise(Life& life) {
  for (const TankSet& set : life.tables().of<TankSet>()) {
    while (!whyNotRaiseSet(life.tables(), life.player(), set.id, life.now())) {
      if (!life.request("tank_set.raise", {{"set", set.id}})) return;
    }
  }
}

const Habit sets{"tank sets", When::Strengthen, raise};

}  // namespace
