#include "rules/garage/Embattle.h"

#include "rules/campaign/Guide.h"
#include "rules/garage/Equipment.h"
#include "rules/garage/Newcomer.h"
#include "rules/garage/Training.h"
#include "server/Request.h"

namespace {

Outcome embattle(Request& request) {
  const auto places = request.arg<TankPlaces>("tanks");
  if (const Outcome no = whyNotEmbattle(request.player(), places)) return no;
  request.player().edit<Garage>().formation = places;
  return done;
}

// Takes the place of another tank, with its equipment and crew.
Outcome replaceTank(Request& request) {
  const auto tank = request.arg<TankId>("tank"), other = request.arg<TankId>("instead");
  Player& player = request.player();
  TankPlaces places = player.get<Garage>().formation;
  const auto place = std::ranges::find(places, other);
  // No tank is where equipment and crew in store are: all of it would change hands.
  if (tank == TankId{} || other == TankId{} || place == places.end()) return tankNotOwned;
  *place = tank;
  if (const Outcome no = whyNotEmbattle(player, places)) return no;
  replaceTank(request.tables(), player, tank, other);
  return done;
}

// Gives a tank of the formation the best equipment and what the cards in store can teach it.
Outcome prepare(Request& request) {
  const auto tank = request.arg<TankId>("tank");
  Player& player = request.player();
  if (!player.get<Garage>().tanks.contains(tank)) return tankNotOwned;
  for (const PieceId piece : bestOutfit(request.tables(), player, tank)) {
    if (piece != PieceId{}) mount(request.tables(), player.edit<Armoury>(), piece, tank);
  }
  const int cards = cardsToCatchUp(player, tank);
  if (cards == 0) return done;
  if (const Outcome no = request.pay(AwardType::TankExpCard, cards)) return no;
  gainExp(player, player.edit<Garage>().tanks.at(tank), cards * expPerCard);
  return done;
}

// A new tank takes a free slot: a new player's tanks can fight at once.
void placeNewTank(Request& request, const Deed& deed) {
  if (deed.act != Act::GainedTank) return;
  const TankId tank{deed.what};
  auto& places = request.player(deed.player).edit<Garage>().formation;
  if (std::find(places.begin(), places.end(), tank) != places.end()) return;
  const auto free = std::ranges::find(places, TankId{});
  if (free == places.end()) return;
  *free = tank;
  // The guide lets the player move the very first ones.
  if (request.player(deed.player).get<Guide>().hasPassed(Guide::firstTanks + 1))
    places = inOwnLine(request.tables(), places, tank);
}

const Feature embattling{
    {"garage.embattle", embattle}, {"garage.replace", replaceTank}, {"garage.prepare", prepare}};
const ActListener newTanks{placeNewTank};

}  // namespace
