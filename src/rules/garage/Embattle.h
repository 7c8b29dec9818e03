#pragma once

#include <optional>

#include "rules/Holdings.h"

constexpr Refusal tankPlacedTwice{1501};
constexpr Refusal formationEmpty{1502};

class Tables;

std::optional<Refusal> whyNotEmbattle(const Player& player, const TankPlaces& places);

// The formation once the tank has moved to the line of its class, if another can make way there: a
// heavy tank stands in front, a gun in the rear.
TankPlaces inOwnLine(const Tables& tables, TankPlaces places, TankId tank);

// Puts a tank in the place of another one, or in the line of its class, with that one's equipment
// and crew.
void replaceTank(const Tables& tables, Player& player, TankId tank, TankId other);
