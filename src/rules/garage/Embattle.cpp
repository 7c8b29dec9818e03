#include "rules/garage/Embattle.h"

#include <algorithm>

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
