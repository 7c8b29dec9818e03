
/*
 * Runs a mode in which the player is offered a set of battles, wins supplies by fighting them and
 * can pay diamonds for a new set. The upkeep draws a set once the old one is over, and
 * refreshClassics draws one on demand. The offer and its day lie in the player's ClassicBattles.
 * Both requests ask for a refusal first and change that state only afterwards.
 */
#include "rules/modes/ClassicBattle.h"
#include "rules/Unlocks.h"
#include "server/Attempts.h"
#include "server/battle/Fights.h"

namespace {

bool isOpen(Request& request) {
  return isOpen(request.tables(), "classicBattle", request.player().get<Commander>().level);
}

void drawClassics(Request& request) {
  auto& state = request.player().edit<ClassicBattles>();
  // The old offer goes into the draw and is then replaced by its result.
  state.offered = drawClassics(request.tables(), request.player().get<Commander>().level,
                               request.random(), state.offered);
  state.day = dayOf(request.now());
}

const Upkeep nextSet{[](Request& request) {
  if (isOpen(request) && classicsAreOver(request.tables(), request.player(), request.now()))
    drawClassics(request);
}};

Outcome fightClassic(Request& request) {
  const Tables& tables = request.tables();
  const int id = request.arg<int>("battle");
  if (const Outcome no = whyNotFightClassic(tables, request.player(), id, request.now())) return no;

  const ClassicBattle& battle = tables.of<ClassicBattle>().at(id);
  FightRecord record = classicFight(tables, battle, sideOf(request, request.playerId()));
  FightId number{};
  // The fight's number comes back through the pointer, for offerSupplies to refer to after a
  // victory.
  const BattleReport report = fightOut(request, record, &number);
  auto& state = request.player().edit<ClassicBattles>();
  // Spent before the winner is looked at, so a defeat costs an attempt too.
  state.attempts.spend(classicTerms, request.now());
  request.announce(Act::FoughtClassic, 1, static_cast<int>(battle.type));
  if (report.winner != Side::Attacker) return done;
  // With |= a battle that was won before stays won.
  for (auto& offered : state.offered) offered.won |= offered.battle == id;
  const auto& supplies = request.random().pick(battle.supplies, &ClassicBattle::Supplies::weight);
  offerSupplies(request, number, supplies.award);
  return done;
}

Outcome refreshClassics(Request& request) {
  const Player& player = request.player();
  // The day doubles as the default, so a request without one passes. If the page shows day 5 and
  // the upkeep has since drawn for day 6, nothing is paid or drawn.
  const int64_t day = player.get<ClassicBattles>().day;
  // Others than those shown have come by themselves.
  if (request.arg("day", day) != day) return done;
  if (const Outcome no =
          whyNoFightAhead(request.tables(), player, player.get<ClassicBattles>().attempts,
                          classicTerms, request.now())) {
    return no;
  }
  // The last step that can refuse: before it nothing has changed, and without payment nothing is
  // drawn.
  if (const Outcome no = request.pay(AwardType::Diamond, classicRefreshPrice)) return no;
  drawClassics(request);
  return done;
}

const Feature classics{{"classic.fight", fightClassic},
                       {"classic.refresh", refreshClassics},
                       {"classic.buy_attempt", buyAttempt<ClassicBattles, classicTerms>}};

}  // namespace
