/*
 * Takes supplies until suppliesTaken reaches freeSupplies; a refused request ends it early.
 */
#include "rules/daily/Supply.h"

#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

void take(Life& life) {
  while (suppliesTaken(life.player(), life.now()) < freeSupplies) {
    if (!life.request("supply.take")) return;
  }
}

const Habit supply{"supply", When::Gather, take};

}  // namespace
