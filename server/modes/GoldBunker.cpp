/*
 * Sends the player down numbered floors, one fight each, until a defeat or the bottom. enter
 * spends an attempt, pays for the floors that are skipped and sets next, the floor to fight.
 * fightFloor moves next on after a victory, and goOn lifts a defeat for diamonds. All of them work
 * on the player's GoldBunker.
 */
#include "rules/modes/GoldBunker.h"

#include "rules/Unlocks.h"
#include "server/Attempts.h"
#include "server/battle/Fights.h"

namespace {

// Returns the awards instead of granting them, so that enter can add up several floors.
AwardList clear(Request& request, const SideStage& floor) {
  AwardList awards = floor.award;
  // With deepest at 7, floor 8 brings its first award and raises deepest, while floor 7 brings
  // only the usual one. A chest on the floor is added either way.
  if (floor.id > request.player().get<GoldBunker>().deepest) {
    request.player().edit<GoldBunker>().deepest = floor.id;
    add(awards, floor.firstAward);
    request.announce(Act::ClearedBunker, 1, floor.id);
  }
  if (const auto* chest = request.tables().of<BunkerChest>().find(floor.id)) {
    add(awards, chest->award);
  }
  return awards;
}

Outcome enter(Request& request) {
  const Tables& tables = request.tables();
  if (const Outcome no = whyNotEnterBunker(tables, request.player(), request.now())) return no;
  auto& bunker = request.player().edit<GoldBunker>();
  bunker.attempts.spend(bunkerTerms, request.now());
  bunker.next = firstFoughtFloor(tables, request.player());
  bunker.lost = bunker.continued = false;
  AwardList awards;
  // If the first paid floor is 3 and next is 6, floors 3, 4 and 5 are cleared without a fight.
  // They must go upwards: clear raises deepest, and after floor 5 the first awards of 3 and 4
  // would be lost.
  for (int floor = firstPaidFloor(bunker); floor < bunker.next; ++floor) {
    add(awards, clear(request, bunkerFloors(tables).at(floor)));
  }
  if (!awards.empty()) request.grant(awards);
  return done;
}

Outcome fightFloor(Request& request) {
  const Tables& tables = request.tables();
  if (const Outcome no = whyNotGoDown(request.player())) return no;
  auto& bunker = request.player().edit<GoldBunker>();
  const SideStage& floor = bunkerFloors(tables).at(bunker.next);
  const auto& guards = tables.of<Monster>("gold_bunker_monster");
  FightRecord record{.type = BattleType::GoldBunker,
                     .place = std::to_string(floor.id),
                     .background = floor.background,
                     .attacker = sideOf(request, request.playerId()),
                     .defender = sideOf(guards, floor.enemies, floor.name, floor.level)};
  // After a defeat next still names this floor, so a continued run fights it again.
  bunker.lost = fightOut(request, record).winner != Side::Attacker;
  request.announce(Act::FoughtBunker, 1, floor.id);
  if (!bunker.lost) {
    const bool isBottom = floor.id == bunkerFloors(tables).rows().back().id;
    // 0 means that no floor is left. Otherwise the ids must follow each other without gaps.
    bunker.next = isBottom ? 0 : floor.id + 1;
    request.grant(clear(request, floor));
  }
  // Announces a run once at most. A continued run was lost before, and that defeat was announced
  // while continued was still false.
  if ((bunker.lost || !bunker.next) && !bunker.continued) {
    request.announce(Act::FinishedBunkerRun);
  }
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
                     {"gold_bunker.fight", fightFloor},
                     {"gold_bunker.continue", goOn},
                     {"gold_bunker.take_daily", takeDaily},
                     {"gold_bunker.buy_attempt", buyAttempt<GoldBunker, bunkerTerms>}};

}  // namespace
