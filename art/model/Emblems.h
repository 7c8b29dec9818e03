#pragma once
#include "model/Forms.h"

// Coins, medals and signs.
const ThingMakers& emblems();
