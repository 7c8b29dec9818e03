#include "rules/TankModel.h"
#include "rules/campaign/Guide.h"
#include "rules/garage/Advancement.h"
#include "rules/garage/Embattle.h"
#include "server/Request.h"

namespace {

Outcome embattle(Request& request) {
  const auto places = request.arg<TankPlaces>("tanks");
  if (const Outcome no = whyNotEmbattle(request.player(), places)) return no;
  request.player().edit<Garage>().formation = places;
  return done;
}

Outcome advance(Request& request) {
  const auto id = request.arg<TankId>("tank");
  const Tables& tables = request.tables();
  if (const Outcome no = whyNotAdvance(tables, request.player(), id, request.now())) return no;

  OwnedTank& tank = request.player().edit<Garage>().tanks.at(id);
  const AdvanceLevel& next = *nextAdvance(tables, id, tank.advance);
  const AwardList price = advancePrice(tables.of<AdvancePlan>().at(id), next);
  if (const Outcome no = request.pay(price)) return no;
  tank.advance = next.id;
  request.announce(Act::AdvancedTank, 1, static_cast<int>(id));
  return done;
}

// A new tank takes a free place, so that the first ones can fight at once.
void placeNewTank(Request& request, const Deed& deed) {
  if (deed.act != Act::GainedTank) return;
  const TankId tank{deed.what};
  auto& places = request.player(deed.player).edit<Garage>().formation;
  if (std::find(places.begin(), places.end(), tank) != places.end()) return;
  // Guns belong behind the others; the first ones stand where the guide lets the player find out.
  const auto& model = request.tables().of<TankModel>().at(tank);
  const bool isGun = model.type == TankClass::Gun &&
                     request.player(deed.player).get<Guide>().hasPassed(Guide::firstTanks + 1);
  const auto rear = places.begin() + places.size() / 2;
  auto free = std::find(isGun ? rear : places.begin(), places.end(), TankId{});
  if (free == places.end()) free = std::find(places.begin(), places.end(), TankId{});
  if (free != places.end()) *free = tank;
}

const Feature garage{{"garage.embattle", embattle}, {"tank.advance", advance}};
const ActListener newTanks{placeNewTank};

}  // namespace
