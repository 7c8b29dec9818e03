#include "rules/battle/FightReport.h"
#include "server/battle/Fights.h"
#include "server/talk/Chat.h"

namespace {

Outcome share(Request& request) {
  const auto number = request.arg<FightId>("fight");
  const auto record = findFight(request, number);
  if (!record) return fightForgotten;
  if (record->attacker.player != request.playerId()) return notForSharing;
  const auto report = reportOf(request.tables(), *record, record->winner == Side::Attacker);
  if (!report) return notForSharing;
  if (const Outcome no = shareInChat(request, Channel{report->channel}, number, report->markup,
                                     report->parameters)) {
    return no;
  }
  keepShared(request, number);
  request.announce(Act::SharedFight);
  return done;
}

const Feature sharing{{"fight.share", share}};

}  // namespace
