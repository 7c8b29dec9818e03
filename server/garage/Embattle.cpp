#include "rules/garage/Embattle.h"

#include "rules/TankModel.h"
#include "rules/campaign/Guide.h"
#include "server/Request.h"

namespace {

Outcome embattle(Request& request) {
  const auto places = request.arg<TankPlaces>("tanks");
  if (const Outcome no = whyNotEmbattle(request.player(), places)) return no;
  request.player().edit<Garage>().formation = places;
  return done;
}

// A new tank takes a free slot: a new player's tanks can fight at once.
void placeNewTank(Request& request, const Deed& deed) {
  if (deed.act != Act::GainedTank) return;
  const TankId tank{deed.what};
  auto& places = request.player(deed.player).edit<Garage>().formation;
  if (std::find(places.begin(), places.end(), tank) != places.end()) return;
  // Artillery belongs in the back row. The very first tanks don't: the guide lets the player move
  // them.
  const auto& model = request.tables().of<TankModel>().at(tank);
  const bool isGun = model.type == TankClass::Gun &&
                     request.player(deed.player).get<Guide>().hasPassed(Guide::firstTanks + 1);
  const auto rear = places.begin() + places.size() / 2;
  auto free = std::find(isGun ? rear : places.begin(), places.end(), TankId{});
  if (free == places.end()) free = std::find(places.begin(), places.end(), TankId{});
  if (free != places.end()) *free = tank;
}

const Feature embattling{{"garage.embattle", embattle}};
const ActListener newTanks{placeNewTank};

}  // namespace
