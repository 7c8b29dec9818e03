#pragma once
#include "model/Model.h"
#include "tool/Surface.h"

struct Camera {
  Vector target;
  float turn = 35, tilt = 18;  // degrees around and above the target
  float distance = 0;          // 0: without perspective
  float span = 10;             // how much of the target's plane the picture's width shows
};

struct PointLight {
  Vector where, colour;
  float reach = 10;
};

// A soft ball of smoke, dust or fire.
struct Puff {
  Vector where;
  float radius;
  Vector colour;
  float thickness = 0.5f;
  float glow = 0;  // 0: lit by the sun
};

struct Sky {
  Vector top, horizon, sun;
  float clouds = 0.5f;
};

// How a model is lit and finished. The sun stands at the upper left of the viewer.
struct Setting {
  Vector sun = {1.62f, 1.46f, 1.18f};
  Vector sunFrom = {-0.5f, 0.95f, 0.45f};  // right, up and towards the viewer
  Vector skyLight = {0.36f, 0.42f, 0.52f};
  Vector groundLight = {0.28f, 0.24f, 0.18f};
  std::vector<PointLight> lamps;
  std::vector<Puff> puffs;
  bool hasSky = false;  // else the background is clear
  Sky sky;
  Vector haze;
  float hazeFrom = 0, hazeTo = 0;  // distances; none if equal
  bool isLightOnly = false;        // clear where no lamp shines
  float besideDark = 0.72f;        // of a shadow ground around what stands close together
  float exposure = 1;
  bool isPainted = false;  // in brush strokes; else it is crisp
};

Surface renderModel(const Model& model, const Camera& camera, const Setting& setting, int width,
                    int height);

// A camera that sees the whole model in a picture of this shape.
Camera fitted(const Model& model, Camera camera, int width, int height);
