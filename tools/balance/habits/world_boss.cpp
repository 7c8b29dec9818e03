#include "rules/modes/WorldBoss.h"

#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

constexpr int fighting = 30;  // seconds

void attack(Life& life) {
  while (!whyNotFightBoss(life.tables(), life.player(), life.now()) && life.spend(fighting)) {
    if (!life.request("world_boss.fight")) return;
  }
}

const Habit boss{"world boss", When::Play, attack};

}  // namespace
