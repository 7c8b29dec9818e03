#pragma once
#include "model/Forms.h"

// What tanks, soldiers and workshops use.
const ThingMakers& equipment();
