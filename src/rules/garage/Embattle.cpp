#include "rules/garage/Embattle.h"

#include <algorithm>

#include "rules/TankModel.h"
#include "rules/data/Tables.h"

namespace {

// Whether the tank's class does its best in that line. An empty place suits both.
bool suits(const Tables& tables, TankId tank, bool inFront) {
  const TankModel* model = tables.of<TankModel>().find(tank);
  return !model || model->type != (inFront ? TankClass::Gun : TankClass::Heavy);
}

template <class Pieces>
void exchangeTanks(Pieces& pieces, TankId one, TankId other) {
  for (auto& [id, piece] : pieces) {
    if (piece.tank == one)
      piece.tank = other;
    else if (piece.tank == other)
      piece.tank = one;
  }
}

}  // namespace

std::optional<Refusal> whyNotEmbattle(const Player& player, const TankPlaces& places) {
  const auto& owned = player.get<Garage>().tanks;
  bool empty = true;
  for (size_t place = 0; place < places.size(); ++place) {
    if (places[place] == TankId{}) continue;
    empty = false;
    if (!owned.contains(places[place])) return tankNotOwned;
    const auto others = places.begin() + place + 1;
    if (std::find(others, places.end(), places[place]) != places.end()) return tankPlacedTwice;
  }
  return empty ? std::optional(formationEmpty) : std::nullopt;
}

TankPlaces inOwnLine(const Tables& tables, TankPlaces places, TankId tank) {
  const auto place = std::ranges::find(places, tank), rear = places.begin() + places.size() / 2;
  const bool inFront = place < rear;
  if (place == places.end() || suits(tables, tank, inFront)) return places;
  const auto from = inFront ? rear : places.begin(), to = inFront ? places.end() : rear;
  auto other = std::find(from, to, TankId{});
  if (other == to)
    other = std::find_if(from, to, [&](TankId id) { return suits(tables, id, inFront); });
  if (other != to) std::swap(*place, *other);
  return places;
}

void replaceTank(const Tables& tables, Player& player, TankId tank, TankId other) {
  TankPlaces& places = player.edit<Garage>().formation;
  std::ranges::replace(places, other, tank);
  places = inOwnLine(tables, places, tank);
  exchangeTanks(player.edit<Armoury>().pieces, tank, other);
  exchangeTanks(player.edit<Barracks>().crew, tank, other);
}
