#pragma once
#include "model/TankTurrets.h"
#include "model/Vehicles.h"

// What a tank carries on its hull.
void addBarrel(Model& m, const TankPlan& tank, const Material& coat, Vector root, float barrel,
               float rise = 0);
void addMantlet(Model& m, const TankPlan& tank, const Material& coat, Mantlet kind, Vector place,
                float high, float wide);
void addHatch(Model& m, const Material& coat, Vector where, float radius, float high);
void addTurret(Model& m, const TankPlan& tank, const Material& coat, Vector foot, float top,
               float size);
