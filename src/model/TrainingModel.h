#pragma once

#include "rules/Ids.h"

// Whether the tank could start the cheapest training at once.
bool canTrain(TankId tank);
