/*
 * Declares the checks for setting a formation and advancing a tank, with refusals that they
 * return.
 */
#pragma once

#include <array>
#include <optional>

#include "rules/Ids.h"
#include "rules/Player.h"
#include "rules/Refusal.h"
#include "rules/Time.h"

class Tables;

constexpr Refusal tankNotOwned{1311};
constexpr Refusal tankPlacedTwice{1501};
constexpr Refusal formationEmpty{1502};
constexpr Refusal fullyAdvanced{1503};
constexpr Refusal tankLevelTooLow{1504};
// The tank has no advance plan at all, whereas fullyAdvanced means that no further level follows.
constexpr Refusal neverAdvances{1505};

// The tank on each of the six places, 0 for none.
std::optional<Refusal> whyNotEmbattle(const Player& player, const std::array<TankId, 6>& places);

// Nothing if the tank can advance now, its price included.
std::optional<Refusal> whyNotAdvance(const Tables& tables, const Player& player, TankId tank,
                                     Time now);
