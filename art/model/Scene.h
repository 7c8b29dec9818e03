#pragma once
#include <string>
#include <vector>

#include "model/Render.h"
#include "tool/Family.h"

// What a model picture shows: solids, where they are seen from, and their light.
struct Scene {
  Model model;
  Camera camera;
  Setting setting;
  float leastSpan = 0;    // a fitted picture shows at least so much, however small the model is
  bool isFitted = false;  // the camera is moved so that the whole model fills the picture
};

using Words = std::vector<std::string>;
using BuildScene = Scene (*)(const Words& arguments);

// Scenes announce themselves like families: static SceneKind tank("tank", buildTank);
struct SceneKind {
  SceneKind(const std::string& name, BuildScene build, const char* file = __builtin_FILE());
};

// The SVG of a modelled scene in a box: modelled("tank 12", box).
std::string modelled(const std::string& call, Box box);

// Draws the scenes that a document calls, at this many pixels for a unit, and puts them in.
std::string withModels(const std::string& document, double scale);
// The program text that those scenes follow from: it tells whether they must be drawn again.
std::string makersOf(const std::string& document);
