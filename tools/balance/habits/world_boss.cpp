/*
 * Fights the world boss for as long as the rules allow and the player has time, boosting and
 * sharing only while the tally shows none of either.
 */
#include "rules/modes/WorldBoss.h"

#include "rules/Tally.h"

#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

constexpr int bossFight = 30;  // seconds

void attack(Life& life) {
  const Tally& done = tallyOf(life.player());
  // The rules are asked first, so a refused fight costs no time.
  while (!whyNotFightBoss(life.tables(), life.player(), life.now()) && life.spend(bossFight)) {
    if (done.total(Act::BoostedAtWorldBoss) == 0 &&
        !whyNotBoostAtBoss(life.tables(), life.player(), life.now())) {
      life.request("world_boss.boost");
    }
    if (!life.request("world_boss.fight")) return;
    if (done.total(Act::SharedFight) == 0) {
      life.request("fight.share", {{"fight", life.answer<int64_t>("fightId")}});
    }
  }
}

const Habit boss{"world boss", When::Play, attack};

}  // namespace
