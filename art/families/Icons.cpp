// Icons: modelled things where there is one of that name, else the drawings of art/svg/icon/.
#include <algorithm>

#include "model/Scene.h"
#include "model/Things.h"

namespace {

// thing NAME COLOUR
Scene buildThing(const Words& words) {
  Scene scene;
  Thing shown = thing(words.at(0), colour(words.at(1)));
  scene.model = std::move(shown.model);
  scene.isFitted = shown.span == 0;
  scene.camera.target = shown.middle;
  scene.camera.span = shown.span;
  scene.camera.turn = shown.isFront ? 90 : shown.isFlat ? 74 : 58;
  scene.camera.tilt = shown.isFront ? 0 : shown.isFlat ? 10 : 28;
  Setting& s = scene.setting;
  s.sun = {1.9f, 1.66f, 1.3f};
  s.sunFrom = {-0.6f, 0.75f, 0.75f};
  s.skyLight = {0.5f, 0.55f, 0.66f};
  s.groundLight = {0.34f, 0.27f, 0.18f};
  s.exposure = 0.8f;
  return scene;
}
const SceneKind thingScene("thing", buildThing);

}  // namespace

std::string iconIn(const std::string& wanted, Box box) {
  const size_t colon = wanted.find(':');
  const std::string name = wanted.substr(0, colon),
                    tint = colon == wanted.npos ? "brass" : wanted.substr(colon + 1);
  if (!hasThing(name)) return sourceIn("icon/" + name, box);
  // A dark edge sets small things off their ground.
  const double edge = std::min(1.5, std::min(box.width, box.height) * 0.012 + 0.35);
  return svg("<filter id='edge' x='-.1' y='-.1' width='1.2' height='1.2'><feMorphology "
             "in='SourceAlpha' operator='dilate' radius='$'/>"
             "<feColorMatrix values='0 0 0 0 .07  0 0 0 0 .05  0 0 0 0 .03  0 0 0 .85 0' "
             "result='dark'/>"
             "<feMerge><feMergeNode in='dark'/><feMergeNode "
             "in='SourceGraphic'/></feMerge></filter><g filter='url(#edge)'>",
             edge) +
         modelled("thing " + name + " " + tint,
                  {box.x + box.width * 0.03, box.y + box.height * 0.03, box.width * 0.94,
                   box.height * 0.94}) +
         "</g>";
}

namespace {

const Family icon("icon", [](const Picture& p) {
  return iconIn(p.argument(0), {0, 0, double(p.width), double(p.height)});
});

// An entry of the main city: an icon with its word below.
std::string drawEmblem(const Picture& p) {
  const double w = p.width, h = p.height;
  return iconIn(p.argument(0), {w * 0.08, 0, w * 0.84, h * 0.76}) +
         lettering(p.argument(1), {0, h * 0.66, w, h * 0.34}, colour("white"));
}
const Family emblem("emblem", drawEmblem);

// Ingots of refined iron or of an alloy: ingot purple
const Family ingot("ingot", [](const Picture& p) {
  return iconIn("ingot:" + p.argument(0), {0, 0, double(p.width), double(p.height)});
});

// What holds something, with that before it and perhaps a word: pack chest:blue ingot:blue 3级
std::string drawPack(const Picture& p) {
  const double w = p.width, h = p.height;
  return iconIn(p.argument(0), {0, 0, w * 0.86, h * 0.82}) +
         iconIn(p.argument(1), {w * 0.4, h * 0.42, w * 0.6, h * 0.58}) +
         (p.argument(2, "").empty()
              ? ""
              : lettering(p.argument(2), {0, h * 0.7, w * 0.5, h * 0.3}, colour("gold")));
}
const Family pack("pack", drawPack);

}  // namespace
