#pragma once
#include "model/Forms.h"

// What a tank is equipped with: guns, shells, armour and engines in five grades, gun_1 to gun_5.
// The better, the stronger built. Their paint tells the series.
const ThingMakers& tankParts();
