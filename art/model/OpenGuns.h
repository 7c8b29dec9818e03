#pragma once
#include "model/Vehicles.h"

// A gun open to the sky, with its crew: behind walls, or as the plan's turret says on a "deck" or
// as a "mortar".
void addOpenGun(Model& m, const TankPlan& tank, const Material& coat, float place, float roof,
                float width);
