/*
 * Sets the player against one wave of invaders at a time and pays diamonds and silver for
 * repelling it. Each victory also adds to extra, a store of diamonds that takeExtra pays out. The
 * upkeep draws the first wave once the mode is open, and after that every fight draws the next.
 */
#include "rules/modes/Invasion.h"

#include "rules/Unlocks.h"
#include "server/battle/Fights.h"

namespace {

void drawInvaders(Request& request) {
  request.player().edit<Invasion>().wave =
      drawWave(request.tables(), request.player().get<Commander>().level, request.random());
}

const Upkeep first{[](Request& request) {
  const Player& player = request.player();
  if (player.get<Invasion>().wave == 0 &&
      isOpen(request.tables(), "invade", player.get<Commander>().level)) {
    drawInvaders(request);
  }
}};

Outcome fightInvaders(Request& request) {
  if (const Outcome no = whyNotRepel(request.player(), request.now())) return no;
  const Tables& tables = request.tables();
  auto& invasion = request.player().edit<Invasion>();
  const InvasionWave& wave = tables.of<InvasionWave>().at(invasion.wave);
  FightRecord record{.type = BattleType::Invasion,
                     .place = wave.name,
                     .background = wave.background,
                     .attacker = sideOf(request, request.playerId()),
                     .defender = sideOf(tables.of<Monster>("invade_monster"), wave.enemies,
                                        wave.name, wave.level)};
  const bool won = fightOut(request, record).winner == Side::Attacker;
  // A defeat brings a new wave too. The local wave still refers to the table row of the one just
  // fought, so the awards below are the right ones.
  drawInvaders(request);
  if (!won) return done;
  invasion.repelled.add(request.now());
  // With betweenWaves at 600, a victory at 1000 gives 1600 and 1000.
  invasion.landing = {request.now() + betweenWaves, request.now()};
  invasion.extra += extraPerWave;
  request.announce(Act::RepelledInvasion);
  request.grant({{wave.diamonds, AwardType::Diamond, 0}, {wave.silver, AwardType::Silver, 0}});
  return done;
}

Outcome takeExtra(Request& request) {
  if (const Outcome no = whyNotTakeExtra(request.player(), request.now())) return no;
  auto& invasion = request.player().edit<Invasion>();
  // Must come before extra is set to 0, or nothing would be paid.
  request.grant({{invasion.extra, AwardType::Diamond, 0}});
  invasion.extra = 0;
  invasion.chests.add(request.now());
  return done;
}

const Feature invasion{{"invasion.fight", fightInvaders}, {"invasion.take_extra", takeExtra}};

}  // namespace
