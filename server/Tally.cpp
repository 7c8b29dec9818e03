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

// Older players own things that came before their coming was noted.
void beginCollection(Request& request) {
  Player& player = request.player();
  if (player.get<Collection>().begun) return;
  auto& collection = player.edit<Collection>();
  collection.begun = true;
  for (const auto& [id, tank] : player.get<Garage>().tanks) collection.tanks.insert(id);
}

const ActListener tally{count};
const Upkeep collection{beginCollection};

}  // namespace
