#pragma once
#include <string>
#include <vector>

#include "model/Vector.h"

// The shapes of hulls, in decimetres as on the vehicle that names them: x from its nose, y from the
// ground, z from its middle. Tanks that share a hull have it in their own length.

struct Wheel {
  float x, y, radius;
};

struct Tracks {
  float width;        // of the whole vehicle
  float belt;         // width of one track
  Wheel front, rear;  // the ends, one of which drives
  float first, last;  // where the outer road wheels stand
  float radius;       // of a road wheel
  int rollers = 0;    // that carry the track; without them it lies on the wheels
  bool isSpoked = false, isLapped = false, isPaired = false;
};

// On the bow: where it sits is found by its height and distance from the middle.
struct Fitting {
  enum Kind { Visor, Hatch, Gun, Hood, Links, Lamp } kind;
  float y, z;
};

struct TankHull {
  float length;
  Tracks tracks;
  // Outlines from the side; z is how far the body reaches to both sides there.
  std::vector<std::vector<Vector>> bodies;
  std::vector<Vector> guard;       // the sheet over a track, from the front
  std::vector<Vector> skirt = {};  // armour outside the wheels
  std::vector<Fitting> bow;
  Fitting gun = {Fitting::Gun, 0, 0};  // of a vehicle without a turret
  int chutes = 0;                      // through the skirt, for mud
};

const TankHull& tankHull(const std::string& name);

// The edge of the highest plate at a place along the hull.
Vector roofAt(const TankHull& hull, float x);

// A place on the foremost plate.
struct Spot {
  Vector where;
  float lean = 0;  // degrees that the plate leans back
};
Spot onBow(const TankHull& hull, float y, float z);
