#pragma once

#include <optional>

#include "rules/Holdings.h"

constexpr Refusal tankPlacedTwice{1501};
constexpr Refusal formationEmpty{1502};

std::optional<Refusal> whyNotEmbattle(const Player& player, const TankPlaces& places);
