#pragma once

#include <functional>

#include "rules/battle/Battle.h"

class Node;

// A tank with what is left of it, in a nested `RoadTank`; none shows an empty place.
void showRoadTank(Node& place, const std::optional<Fighter>& fighter);

// Lets the player choose among the tanks that stay behind. Fallen ones can be revived there.
void pickRoadTank(std::function<void(TankId)> picked);
