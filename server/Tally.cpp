#include "rules/Tally.h"

#include "rules/Holdings.h"
#include "server/Ladder.h"

namespace {

void count(Request& request, const Deed& deed) {
  settleEvents(request, deed.player);
  Player& player = request.player(deed.player);
  player.edit<Tally>().count(request.tables(), player, deed.act, deed.count, deed.what,
                             request.now());
  if (deed.act == Act::GainedTank) player.edit<Collection>().tanks.insert(TankId{deed.what});
}

const ActListener tally{count, Turn::First};

}  // namespace
