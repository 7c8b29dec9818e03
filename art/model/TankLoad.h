#pragma once
#include "model/TankHulls.h"
#include "model/TankTurrets.h"
#include "model/Vehicles.h"

// What crews hang on their tanks, by the names that tanks.txt uses.

// A turret in its place.
struct TurretBody {
  const TankTurret& kind;
  Vector foot;
  float halfLength, halfWidth, height;

  // On its right side: x from 1 in front to -1, up from 0 at its foot to 1.
  Vector side(float x, float up) const;
};

void addHullLoad(Model& m, const TankPlan& tank, const TankHull& hull, const Material& coat);
void addTurretLoad(Model& m, const TankPlan& tank, const TurretBody& turret, const Material& coat);

// A thin wall between two lower and two upper corners, seen from outside from the left.
void addWall(Model& m, Vector a, Vector b, Vector aboveB, Vector aboveA, float thick = 0.6f);
// From the belt up, looking along x before he is turned.
void addCrewman(Model& m, Vector belt, float turnDegrees);
