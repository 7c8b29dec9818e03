#include "rules/battle/FightReport.h"
#include "server/battle/Fights.h"
#include "server/talk/Chat.h"

namespace {

Outcome share(Request& request) {
  const auto number = request.arg<FightId>("fight");
  const auto record = request.findFight<FightRecord>(number);
  if (!record) return fightForgotten;
  if (record->attacker.player != request.playerId()) return notForSharing;
  const bool won = fight(request.tables(), *record).winner == Side::Attacker;
  const auto report = reportOf(request.tables(), *record, won);
  if (!report) return notForSharing;
  if (const Outcome no = shareInChat(request, Channel{report->channel}, number, report->markup,
                                     report->parameters)) {
    return no;
  }
  request.announce(Act::SharedFight);
  return done;
}

const Feature sharing{{"fight.share", share}};

}  // namespace
