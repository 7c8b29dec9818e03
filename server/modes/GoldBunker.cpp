#include "rules/modes/GoldBunker.h"

#include "rules/Unlocks.h"
#include "server/Attempts.h"
#include "server/battle/Fights.h"

namespace {

Outcome enter(Request& request) {
  if (const Outcome no = whyNotEnterBunker(request.tables(), request.player(), request.now())) {
    return no;
  }
  auto& bunker = request.player().edit<GoldBunker>();
  bunker.attempts.spend(bunkerTerms, request.now());
  bunker.next = firstFloor(bunker);
  bunker.lost = bunker.continued = false;
  return done;
}

AwardList win(Request& request, GoldBunker& bunker, const SideStage& floor) {
  AwardList awards = floor.award;
  if (floor.id > bunker.deepest) {
    bunker.deepest = floor.id;
    add(awards, floor.firstAward);
    request.announce(Act::ClearedBunker, 1, floor.id);
  }
  if (const auto* chest = request.tables().of<BunkerChest>().find(floor.id)) {
    add(awards, chest->award);
  }
  return awards;
}

// Fights floor by floor until the next chest or a defeat. The client shows the last fight.
Outcome goDown(Request& request) {
  const Tables& tables = request.tables();
  if (const Outcome no = whyNotGoDown(request.player())) return no;
  auto& bunker = request.player().edit<GoldBunker>();
  const FightSide own = sideOf(request, request.playerId());
  const auto& guards = tables.of<Monster>("gold_bunker_monster");
  AwardList awards;
  for (const int chest = chestFrom(bunker.next);;) {
    const SideStage& floor = bunkerFloors(tables).at(bunker.next);
    FightRecord record{.type = BattleType::GoldBunker,
                       .place = std::to_string(floor.id),
                       .background = floor.background,
                       .seed = request.random().next() >> 1,  // messages hold signed numbers
                       .attacker = own,
                       .defender = sideOf(guards, floor.enemies, floor.name, floor.level)};
    bunker.lost = fight(tables, record).winner != Side::Attacker;
    request.announce(Act::FoughtBunker, 1, floor.id);
    if (!bunker.lost) add(awards, win(request, bunker, floor));
    if (bunker.lost || floor.id == chest) {
      showFight(request, record);
      break;
    }
    ++bunker.next;
  }
  const bool bottom = !bunker.lost && bunker.next == bunkerFloors(tables).rows().back().id;
  if (bottom)
    bunker.next = 0;
  else if (!bunker.lost)
    ++bunker.next;
  if ((bottom || bunker.lost) && !bunker.continued) request.announce(Act::FinishedBunkerRun);
  if (!awards.empty()) request.grant(awards);
  return done;
}

Outcome goOn(Request& request) {
  if (const Outcome no = whyNotContinueBunker(request.player(), request.now())) return no;
  if (const Outcome no = request.pay(AwardType::Diamond, continuePrice)) return no;
  auto& bunker = request.player().edit<GoldBunker>();
  bunker.lost = false;
  bunker.continued = true;
  return done;
}

Outcome takeDaily(Request& request) {
  if (const Outcome no = whyNotTakeBunkerDaily(request.player(), request.now())) return no;
  request.player().edit<GoldBunker>().daily.add(request.now());
  request.announce(Act::ClaimedBunkerDaily);
  request.grant(bunkerDailyAward(request.tables(), request.player()));
  return done;
}

const Feature bunker{{"gold_bunker.enter", enter},
                     {"gold_bunker.fight", goDown},
                     {"gold_bunker.continue", goOn},
                     {"gold_bunker.take_daily", takeDaily},
                     {"gold_bunker.buy_attempt", buyAttempt<GoldBunker, bunkerTerms>}};

}  // namespace
