/*
 * Eats and then opens the pot, if whyNotEat allows it and five seconds are left.
 */
#include "rules/daily/Meal.h"

#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

void eat(Life& life) {
  if (whyNotEat(life.player(), life.now()) || !life.spend(5)) return;
  life.request("pot.eat");
  life.request("pot.open");
}

const Habit meal{"meal", When::Gather, eat};

}  // namespace
