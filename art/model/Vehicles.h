#pragma once
#include <string>
#include <vector>

#include "model/Model.h"

// What tells one tank from another. Measures are decimetres, the calibre millimetres.
struct TankPlan {
  std::string body, hull, turret, paint, extras;
  float length = 60, height = 27, turretPlace = 0.45f, turretLength = 24, barrel = 30, calibre = 75;
  float aim = 0;  // degrees that the turret is turned to the left
  int wheels = 6;

  // From words in this order: body hull turret paint extras length height wheels turretPlace
  // turretLength calibre barrel.
  explicit TankPlan(const std::vector<std::string>& words);
  bool has(const char* extra) const;
};

// Tanks that take part in scenes: "ours", "heavy", "light", "gun", "sherman",
// "theirs", "tiger", "hunter", "panther", "king", "elefant", "mouse".
TankPlan sceneTank(const std::string& name);
// Sets one into a scene that is measured in metres.
void addTankVehicle(Model& scene, const std::string& name, Vector foot, float turnDegrees);

// The tank stands on the ground around the origin and looks along x.
Model tankModel(const TankPlan& plan);
