/*
 * Claims the headquarters support while gathering, whenever whyNotTakeSupport gives no reason
 * against it.
 */
#include "rules/event/HeadquartersSupport.h"

#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

void take(Life& life) {
  if (!whyNotTakeSupport(life.tables(), life.player(), life.now()))
    life.request("headquarters_support.claim");
}

const Habit support{"headquarters support", When::Gather, take};

}  // namespace
