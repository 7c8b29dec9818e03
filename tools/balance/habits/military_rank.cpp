/*
 * Claims the rank's award, then studies and promotes until the rules or a refused request stop it.
 * Promotion follows study, so its check sees what study has changed.
 */
#include "rules/garage/MilitaryRank.h"

#include "rules/data/Tables.h"
#include "rules/garage/Missions.h"
#include "tools/balance/Habit.h"
#include "tools/balance/Ledger.h"
#include "tools/balance/Life.h"

namespace {

// The function reads the exploits held at the moment it is called.
const Purse exploits{"exploits", 0,
                     [](const Player& player) { return player.get<Exploits>().held; }};

void serve(Life& life) {
  if (!whyNotTakeRankAward(life.tables(), life.player(), life.now())) {
    life.request("rank.claim_award");
  }
  while (!whyNotStudy(life.tables(), life.player(), life.now())) {
    if (!life.request("rank.study")) return;
  }
  while (!whyNotPromote(life.tables(), life.player(), life.now())) {
    if (!life.request("rank.promote")) return;
  }
}

const Habit rank{"military rank", When::Strengthen, serve};

}  // namespace
