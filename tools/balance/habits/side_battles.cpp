#include <algorithm>

#include "rules/ClassicBattle.h"
#include "rules/FightSupplies.h"
#include "rules/Inspection.h"
#include "rules/Invasion.h"
#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

constexpr int fighting = 20;  // seconds

// The dearest supplies are worth their diamonds: whoever has some triples while it is possible.
void claim(Life& life) {
  const auto fight = life.answer<int64_t>("fightId");
  if (life.answer<AwardList>("supplies").empty()) return;
  const bool triples = life.style().care != Care::Careless &&
                       triplesLeft(life.player(), life.now()) > 0 &&
                       life.has(AwardType::Diamond) >= triplePrice;
  life.request("fight.claim", {{"fight", fight}, {"times", triples ? 3 : 1}});
}

// The easiest first.
void fightClassics(Life& life) {
  if (!life.isOpen("classicBattle")) return;
  if (life.player().get<ClassicBattles>().offered.empty()) life.request("state.refresh");
  while (classicsLeft(life.player(), life.now()) > 0) {
    int easiest = 0;
    int64_t power = 0;
    for (const auto& offered : life.player().get<ClassicBattles>().offered) {
      const auto& battle = life.tables().of<ClassicBattle>().at(offered.battle);
      const int64_t needed = recommendedPower(life.tables(), battle);
      if (offered.won || (easiest && needed >= power)) continue;
      easiest = offered.battle;
      power = needed;
    }
    if (whyNotFightClassic(life.player(), easiest, life.now()) || !life.spend(fighting)) return;
    if (!life.request("classic.fight", {{"battle", easiest}})) return;
    claim(life);
  }
}

void repel(Life& life) {
  if (!life.isOpen("invade")) return;
  for (int tries = 0; tries < 2 && !whyNotRepel(life.player(), life.now()); ++tries) {
    if (!life.spend(fighting) || !life.request("invasion.fight")) return;
  }
  if (!whyNotTakeExtra(life.player(), life.now())) life.request("invasion.take_extra");
}

// Orange iron is scarce; silver goes first where it is short.
void inspect(Life& life) {
  if (!life.isOpen("inspection") || life.style().care == Care::Careless) return;
  for (size_t troop = troopOffers.size(); troop-- > 0;) {
    const AwardEntry& price = troopOffers[troop].price;
    if (life.has(price.type) < 2 * price.num) continue;
    if (whyNotInspect(life.player(), troop, life.now())) continue;
    life.request("inspection.inspect", {{"troop", troop}});
  }
}

const Habit classics{"classic battles", When::Play, fightClassics};
const Habit invasion{"invasion", When::Play, repel};
const Habit inspection{"inspection", When::Gather, inspect};

}  // namespace
