#include "model/Things.h"

#include <cmath>
#include <functional>
#include <map>

#include "model/Props.h"
#include "model/Vehicles.h"

namespace {

const Colour kBrass{214, 160, 72}, kGold{230, 162, 46}, kSilver{150, 158, 166}, kRed{182, 44, 32},
    kPaper{226, 208, 166};

Material worn(Material m) {
  m.wear = 1.2f;
  return m;
}
const Material kGoldMetal = worn(metal(kGold, 0.75f)), kBrassMetal = worn(metal(kBrass, 0.65f)),
               kSilverMetal = worn(metal(kSilver, 0.8f)),
               kSteel = worn(metal({118, 126, 130}, 0.55f)),
               kIron = worn(metal({84, 86, 86}, 0.45f)),
               kOlive = worn(paint({104, 108, 62}, 0.25f)),
               kWood = pattern(Pattern::Planks, {164, 112, 62}, {136, 90, 50}, {}, 0.16f),
               kPage = paint(kPaper, 0.05f), kLeather = worn(paint({118, 66, 36}, 0.3f)),
               kDark = paint({26, 24, 22}, 0.3f), kRedPaint = worn(paint(kRed, 0.35f));

std::vector<Vector> star(float radius, int points = 5, float inner = 0.42f) {
  std::vector<Vector> result;
  for (int i = 0; i < points * 2; ++i) {
    const float a = 1.5708f + 3.14159f * i / points, r = i % 2 ? radius * inner : radius;
    result.push_back({std::cos(a) * r, std::sin(a) * r, 0});
  }
  return result;
}

std::vector<Vector> moved(std::vector<Vector> points, float x, float y) {
  for (Vector& p : points) p = p + Vector{x, y, 0};
  return points;
}

// A star whose points rise to a ridge, as on caps and medals.
void ridgedStar(Model& m, Vector middle, float radius, float depth, int points = 5,
                float inner = 0.42f) {
  const auto rim = star(radius, points, inner);
  for (size_t i = 0; i < rim.size(); ++i) {
    const Vector a = rim[i], b = rim[(i + 1) % rim.size()];
    m.triangle(middle + Vector{0, 0, depth}, middle + a, middle + b);
    m.triangle(middle - Vector{0, 0, depth * 0.4f}, middle + b, middle + a);
  }
}

void coin(Model& m, Vector middle, Vector axis, float radius, float thick) {
  m.lathe(middle, axis,
          {{0, 0},
           {radius, 0},
           {radius, thick},
           {radius * 0.86f, thick},
           {radius * 0.82f, thick * 0.75f},
           {0, thick * 0.75f}},
          36);
}

// Painted in the colour, or plain wood if that is brass.
void crate(Model& m, bool isOpen, Colour coat = kBrass) {
  const bool isPlain = coat.red == colour("brass").red || coat.red == kBrass.red;
  const Material wood =
      isPlain ? kWood : worn(pattern(Pattern::Planks, coat, shade(coat, -0.2), {}, 0.16f));
  m.use(wood);
  m.box({0, 0.32f, 0}, {1.5f, 0.64f, 0.9f});
  m.use(kIron);
  for (const float x : {-0.56f, 0.56f}) m.box({x, 0.32f, 0}, {0.12f, 0.68f, 0.95f});
  for (const float x : {-0.76f, 0.76f})
    for (const float z : {-0.46f, 0.46f}) m.box({x, 0.32f, z}, {0.07f, 0.7f, 0.07f});
  m.use(kBrassMetal);
  m.box({0, 0.56f, 0.48f}, {0.26f, 0.24f, 0.08f});
  const float tilt = isOpen ? 62.f : 0.f;
  Model lid;
  lid.use(wood);
  lid.box({0, 0.1f, 0.46f}, {1.56f, 0.2f, 0.94f});
  lid.use(kIron);
  for (const float x : {-0.56f, 0.56f}) lid.box({x, 0.11f, 0.46f}, {0.12f, 0.23f, 0.98f});
  for (Triangle& t : lid.triangles)  // hinged at the back
    for (int i = 0; i < 3; ++i) {
      const float c = std::cos(tilt * 0.0174533f), s = std::sin(tilt * 0.0174533f);
      const Vector p = t.corner[i], n = t.normal[i];
      t.corner[i] = {p.x, p.y * c + p.z * s, p.z * c - p.y * s};
      t.normal[i] = {n.x, n.y * c + n.z * s, n.z * c - n.y * s};
    }
  m.join(lid, {0, 0.64f, -0.46f});
  if (isOpen) {
    m.use(kGoldMetal);
    for (int i = 0; i < 26; ++i)
      coin(m,
           {-0.6f + 1.2f * random(i, 1), 0.58f + 0.12f * random(i, 2), -0.3f + 0.6f * random(i, 3)},
           {random(i, 4) - 0.5f, 1, random(i, 5) - 0.3f}, 0.14f, 0.04f);
    m.use(lamp({255, 196, 92}, 0.7f));
    m.box({0, 0.6f, 0}, {1.3f, 0.02f, 0.7f});
  }
}

void shell(Model& m, Vector foot, Vector axis, float size) {
  m.use(kBrassMetal);
  m.lathe(foot, axis,
          {{0, 0},
           {size * 0.2f, 0},
           {size * 0.2f, size * 0.04f},
           {size * 0.17f, size * 0.06f},
           {size * 0.175f, size * 0.82f},
           {size * 0.14f, size * 0.92f}},
          24);
  m.use(worn(metal({96, 100, 96}, 0.5f)));
  m.lathe(foot, axis,
          {{size * 0.14f, size * 0.9f},
           {size * 0.145f, size * 1.12f},
           {size * 0.12f, size * 1.32f},
           {size * 0.06f, size * 1.52f},
           {0, size * 1.6f}},
          24);
  m.use(kRedPaint);
  m.lathe(foot, axis, {{size * 0.148f, size * 1.04f}, {size * 0.15f, size * 1.1f}}, 24);
}

void ribbonMedal(Model& m, const Material& disc, Colour ribbon) {
  m.use(paint(ribbon, 0.1f));
  m.prism(
      {{-0.22f, 1.62f, 0}, {0.22f, 1.62f, 0}, {0.22f, 1.15f, 0}, {0, 0.95f, 0}, {-0.22f, 1.15f, 0}},
      0, 0.06f);
  m.use(paint({232, 214, 160}, 0.1f));
  m.prism({{-0.06f, 1.63f, 0}, {0.06f, 1.63f, 0}, {0.06f, 1.02f, 0}, {-0.06f, 1.02f, 0}}, 0.02f,
          0.07f);
  m.use(disc);
  m.lathe({0, 0.93f, -0.03f}, {0, 0, 1}, {{0.08f, 0}, {0.08f, 0.06f}, {0.05f, 0.06f}}, 14);
  ridgedStar(m, {0, 0.46f, 0}, 0.56f, 0.2f, 8, 0.66f);
  coin(m, {0, 0.46f, 0.06f}, {0, 0, 1}, 0.33f, 0.1f);
  m.use(kRedPaint);
  ridgedStar(m, {0, 0.46f, 0.14f}, 0.22f, 0.07f);
}

void laurel(Model& m, Vector middle, float radius) {
  for (const float side : {-1.f, 1.f})
    for (int i = 0; i < 9; ++i) {
      const float a = -1.45f + i * 0.31f, x = side * std::cos(a) * radius, y = std::sin(a) * radius;
      const Vector out{side * std::cos(a + 0.75f), std::sin(a + 0.75f), 0.1f},
          in{side * std::cos(a + 2), std::sin(a + 2), 0.1f};
      for (const Vector& way : {out, in})
        m.ball(middle + Vector{x, y, 0} + way * (radius * 0.14f),
               {radius * 0.1f + std::fabs(way.x) * radius * 0.08f,
                radius * 0.08f + std::fabs(way.y) * radius * 0.09f, radius * 0.05f},
               10);
    }
}

void scroll(Model& m, const Material& seal) {
  m.use(kPage);
  m.prism({{-0.52f, 0.1f, 0}, {0.52f, 0.1f, 0}, {0.52f, 1.42f, 0}, {-0.52f, 1.42f, 0}}, 0, 0.05f);
  for (const float y : {0.1f, 1.42f}) m.tube({-0.58f, y, 0.05f}, {0.58f, y, 0.05f}, 0.1f, 18);
  m.use(paint({92, 70, 50}));
  for (int i = 0; i < 5; ++i)
    m.box({i == 4 ? -0.1f : 0, 1.12f - i * 0.13f, 0.03f}, {i == 4 ? 0.5f : 0.72f, 0.035f, 0.01f});
  m.use(kRedPaint);
  m.prism({{0.1f, 0.34f, 0},
           {0.3f, 0.34f, 0},
           {0.36f, -0.02f, 0},
           {0.2f, 0.08f, 0},
           {0.04f, -0.02f, 0}},
          0.07f, 0.03f);
  m.use(seal);
  m.lathe({0.2f, 0.36f, 0.04f}, {0, 0, 1}, {{0.23f, 0}, {0.22f, 0.08f}, {0.16f, 0.1f}, {0, 0.09f}},
          16);
  ridgedStar(m, {0.2f, 0.36f, 0.13f}, 0.14f, 0.05f);
}

void bottle(Model& m, Colour glass, Colour label) {
  m.use(paint(glass, 0.95f));
  m.lathe({0, 0, 0}, {0, 1, 0},
          {{0, 0},
           {0.34f, 0},
           {0.37f, 0.05f},
           {0.37f, 0.92f},
           {0.3f, 1.08f},
           {0.12f, 1.2f},
           {0.11f, 1.45f},
           {0.13f, 1.46f},
           {0.13f, 1.52f}},
          28);
  m.use(paint(label, 0.1f));
  m.lathe({0, 0.28f, 0}, {0, 1, 0}, {{0.378f, 0}, {0.378f, 0.46f}}, 28);
  m.use(kGoldMetal);
  m.lathe({0, 0.32f, 0}, {0, 1, 0}, {{0.382f, 0}, {0.382f, 0.03f}}, 28);
  m.lathe({0, 0.67f, 0}, {0, 1, 0}, {{0.382f, 0}, {0.382f, 0.03f}}, 28);
  ridgedStar(m, {0, 0.51f, 0.37f}, 0.13f, 0.04f);
  m.use(paint({150, 104, 62}, 0.1f));
  m.lathe({0, 1.5f, 0}, {0, 1, 0}, {{0.1f, 0}, {0.11f, 0.12f}, {0, 0.13f}}, 14);
}

void ingots(Model& m, const Material& material, int count) {
  m.use(material);
  const Vector places[] = {{-0.42f, 0, 0.05f}, {0.42f, 0, -0.05f}, {0, 0.36f, 0}};
  for (int i = 0; i < count; ++i) {
    const Vector p = count == 1 ? Vector{} : places[i];
    Model bar;
    bar.use(material);
    const float s = count == 1 ? 1.5f : 1;
    bar.block({}, {0.74f * s, 0.34f * s, 1.25f * s}, 0.72f, 0.84f);
    m.join(bar, p, i * 7.f - 5);
    m.use(material);
  }
}

void gearWheel(Model& m, Vector middle, float radius, float thick) {
  std::vector<Vector> rim;
  for (int i = 0; i < 10; ++i)
    for (const auto& [da, r] :
         {std::pair{-0.2f, 0.8f}, {-0.13f, 1.f}, {0.13f, 1.f}, {0.2f, 0.8f}}) {
      const float a = i * 0.62832f + da;
      rim.push_back({middle.x + std::cos(a) * radius * r, middle.y + std::sin(a) * radius * r, 0});
    }
  m.prism(rim, middle.z, thick, thick * 0.12f);
  m.lathe(middle, {0, 0, 1},
          {{radius * 0.6f, thick * 0.5f},
           {radius * 0.58f, thick * 0.62f},
           {radius * 0.3f, thick * 0.62f},
           {radius * 0.3f, thick * 0.4f}},
          28);
}

// Of the field kitchen.
void pot(Model& m, bool isOpen) {
  m.use(kIron);
  m.lathe({0, 0.1f, 0}, {0, 1, 0},
          {{0, 0},
           {0.6f, 0},
           {0.82f, 0.2f},
           {0.84f, 0.75f},
           {0.9f, 0.8f},
           {0.9f, 0.86f},
           {0.8f, 0.86f},
           {0.78f, 0.6f}},
          34);
  for (const float side : {-1.f, 1.f})
    m.tube({side * 0.84f, 0.7f, -0.2f}, {side * 0.84f + side * 0.2f, 0.7f, 0.2f}, 0.06f, 8);
  if (isOpen) {
    m.use(paint({176, 92, 34}, 0.9f));
    m.lathe({0, 0.78f, 0}, {0, 1, 0}, {{0.8f, 0}, {0, 0.03f}}, 30);
    for (int i = 0; i < 12; ++i) {
      m.use(paint(i % 3 == 0   ? Colour{210, 130, 50}
                  : i % 3 == 1 ? Colour{120, 150, 54}
                               : Colour{136, 60, 34},
                  0.6f));
      m.ball({std::cos(i * 2.4f) * 0.16f * std::sqrt(float(i)), 0.82f,
              std::sin(i * 2.4f) * 0.16f * std::sqrt(float(i))},
             {0.14f, 0.08f, 0.12f}, 10);
    }
  } else {
    m.use(kSteel);
    m.lathe({0, 0.96f, 0}, {0, 1, 0},
            {{0.9f, 0},
             {0.86f, 0.06f},
             {0.5f, 0.2f},
             {0.1f, 0.26f},
             {0.1f, 0.34f},
             {0.16f, 0.4f},
             {0, 0.46f}},
            34);
  }
}

using Make = std::function<void(Thing&, Colour)>;

const std::map<std::string, Make>& makers() {
  static const std::map<std::string, Make> all = {
      {"chest", [](Thing& t, Colour c) { crate(t.model, false, c); }},
      {"chest_open", [](Thing& t, Colour c) { crate(t.model, true, c); }},
      {"gift",
       [](Thing& t, Colour c) {
         t.model.use(c.red == colour("brass").red ? kRedPaint : worn(paint(c, 0.35f)));
         t.model.box({0, 0.45f, 0}, {1.1f, 0.9f, 1.1f});
         t.model.box({0, 0.94f, 0}, {1.2f, 0.2f, 1.2f});
         t.model.use(kGoldMetal);
         t.model.box({0, 0.53f, 0}, {0.22f, 1.04f, 1.215f});
         t.model.box({0, 0.53f, 0}, {1.215f, 1.04f, 0.22f});
         for (const float s : {-1.f, 1.f})
           t.model.ball({s * 0.26f, 1.2f, 0}, {0.27f, 0.17f, 0.12f}, 14);
         t.model.ball({0, 1.13f, 0}, {0.12f, 0.12f, 0.12f}, 12);
       }},
      {"gold_bar", [](Thing& t, Colour) { ingots(t.model, kGoldMetal, 3); }},
      {"gold_brick", [](Thing& t, Colour) { ingots(t.model, kGoldMetal, 1); }},
      {"ingot", [](Thing& t, Colour c) { ingots(t.model, worn(metal(c, 0.7f)), 3); }},
      {"alloy", [](Thing& t, Colour) { ingots(t.model, kSteel, 3); }},
      {"can",
       [](Thing& t, Colour) {
         t.model.use(kSilverMetal);
         t.model.lathe({}, {0, 1, 0},
                       {{0, 0},
                        {0.52f, 0},
                        {0.54f, 0.05f},
                        {0.5f, 0.07f},
                        {0.5f, 0.98f},
                        {0.54f, 1},
                        {0.54f, 1.05f},
                        {0.5f, 1.05f},
                        {0.48f, 1},
                        {0, 1}},
                       32);
         t.model.use(paint({164, 52, 36}, 0.25f));
         t.model.lathe({0, 0.13f, 0}, {0, 1, 0}, {{0.505f, 0}, {0.505f, 0.78f}}, 32);
         t.model.use(paint({236, 214, 164}, 0.1f));
         t.model.lathe({0, 0.38f, 0}, {0, 1, 0}, {{0.51f, 0}, {0.51f, 0.28f}}, 32);
         t.model.use(kBrassMetal);
         ridgedStar(t.model, {0, 0.52f, 0.5f}, 0.2f, 0.05f);
       }},
      {"diamond",
       [](Thing& t, Colour) {
         Material gem = paint({56, 170, 226}, 1);
         gem.glow = 0.25f;
         gem.wear = 1.5f;
         t.model.use(gem);
         const auto ring = [](float y, float r, float turn) {
           std::vector<Vector> points;
           for (int i = 0; i < 8; ++i)
             points.push_back(
                 {std::cos(i * 0.7854f + turn) * r, y, std::sin(i * 0.7854f + turn) * r});
           return points;
         };
         t.model.loft(ring(0, 0.02f, 0), ring(0.72f, 0.8f, 0), false);
         t.model.loft(ring(0.72f, 0.8f, 0), ring(1.02f, 0.48f, 0), false);
       }},
      {"energy",
       [](Thing& t, Colour) {
         t.isFlat = true;
         t.model.use(worn(metal({66, 88, 58}, 0.45f)));
         coin(t.model, {0, 0.75f, -0.1f}, {0, 0, 1}, 0.74f, 0.16f);
         t.model.use(kGoldMetal);
         t.model.prism({{0.14f, 1.38f, 0},
                        {-0.36f, 0.68f, 0},
                        {-0.06f, 0.68f, 0},
                        {-0.16f, 0.14f, 0},
                        {0.36f, 0.88f, 0},
                        {0.06f, 0.88f, 0},
                        {0.3f, 1.38f, 0}},
                       0.14f, 0.16f, 0.04f);
       }},
      {"silver",
       [](Thing& t, Colour) {
         t.model.use(kSilverMetal);
         for (int i = 0; i < 6; ++i)
           coin(t.model, {-0.3f + 0.03f * (i % 2), 0.13f * i, 0}, {0, 1, 0}, 0.52f, 0.125f);
         for (int i = 0; i < 3; ++i)
           coin(t.model, {0.55f, 0.13f * i, 0.35f}, {0, 1, 0}, 0.5f, 0.125f);
         coin(t.model, {0.42f, 0.5f, 0.84f}, {0.1f, 0.35f, 1}, 0.5f, 0.12f);
         ridgedStar(t.model, {0.44f, 0.54f, 0.95f}, 0.25f, 0.06f);
       }},
      {"expedition_coin",
       [](Thing& t, Colour) {
         t.isFlat = true;
         t.model.use(worn(metal({196, 116, 62}, 0.65f)));
         coin(t.model, {0, 0.75f, 0}, {0, 0, 1}, 0.75f, 0.2f);
         t.model.use(kGoldMetal);
         ridgedStar(t.model, {0, 0.75f, 0.15f}, 0.55f, 0.13f, 4, 0.24f);
       }},
      {"experience_card",
       [](Thing& t, Colour) {
         t.isFlat = true;
         for (int i = 0; i < 2; ++i) {
           Model card;
           card.use(worn(paint(i ? Colour{58, 104, 142} : Colour{40, 72, 104}, 0.35f)));
           card.prism({{-0.46f, 0, 0}, {0.46f, 0, 0}, {0.46f, 1.3f, 0}, {-0.46f, 1.3f, 0}}, 0,
                      0.07f);
           card.use(kGoldMetal);
           for (const float x : {-0.42f, 0.42f}) card.box({x, 0.65f, 0.04f}, {0.05f, 1.22f, 0.02f});
           for (const float y : {0.06f, 1.24f}) card.box({0, y, 0.04f}, {0.86f, 0.05f, 0.02f});
           ridgedStar(card, {0, 0.78f, 0.04f}, 0.3f, 0.08f);
           card.box({0, 0.3f, 0.04f}, {0.52f, 0.07f, 0.03f});
           t.model.join(card, {i ? 0.14f : -0.18f, i ? 0 : 0.1f, i * 0.14f}, i ? -10.f : 14.f);
         }
       }},
      {"technology_book",
       [](Thing& t, Colour) {
         Model& m = t.model;
         m.use(worn(paint({44, 78, 112}, 0.35f)));
         m.box({0, 0.04f, 0}, {1.15f, 0.08f, 1.45f});
         m.box({0, 0.42f, 0}, {1.15f, 0.08f, 1.45f});
         m.box({-0.56f, 0.23f, 0}, {0.08f, 0.44f, 1.45f});
         m.use(kPage);
         m.box({0.02f, 0.23f, 0}, {1.06f, 0.3f, 1.36f});
         m.use(kGoldMetal);
         for (const float x : {-0.46f, 0.5f})
           for (const float z : {-0.62f, 0.62f}) m.box({x, 0.44f, z}, {0.18f, 0.05f, 0.18f});
         Model gear;
         gear.use(kGoldMetal);
         gearWheel(gear, {}, 0.36f, 0.09f);
         for (Triangle& tri : gear.triangles)
           for (int i = 0; i < 3; ++i) {
             tri.corner[i] = {tri.corner[i].x, tri.corner[i].z, -tri.corner[i].y};
             tri.normal[i] = {tri.normal[i].x, tri.normal[i].z, -tri.normal[i].y};
           }
         m.join(gear, {0.03f, 0.47f, 0});
       }},
      {"whisky",
       [](Thing& t, Colour) {
         bottle(t.model, {150, 78, 24}, {226, 206, 158});
       }},
      {"medal",
       [](Thing& t, Colour) {
         t.isFlat = true;
         ribbonMedal(t.model, kGoldMetal, kRed);
       }},
      {"reputation",
       [](Thing& t, Colour) {
         t.isFlat = true;
         ribbonMedal(t.model, kSilverMetal, {52, 92, 142});
       }},
      {"prestige",
       [](Thing& t, Colour) {
         t.isFlat = true;
         t.model.use(kGoldMetal);
         laurel(t.model, {0, 0.75f, 0}, 0.62f);
         t.model.use(kRedPaint);
         ridgedStar(t.model, {0, 0.75f, 0}, 0.46f, 0.16f);
       }},
      {"war_soul",
       [](Thing& t, Colour) {
         t.isFlat = true;
         Material fire = paint({232, 66, 30}, 1);
         fire.glow = 0.4f;
         t.model.use(kGoldMetal);
         laurel(t.model, {0, 0.72f, -0.05f}, 0.68f);
         t.model.use(fire);
         t.model.prism({{0, 1.5f, 0},
                        {-0.22f, 1.05f, 0},
                        {-0.4f, 0.9f, 0},
                        {-0.38f, 0.45f, 0},
                        {0, 0.16f, 0},
                        {0.38f, 0.45f, 0},
                        {0.36f, 0.8f, 0},
                        {0.16f, 1.02f, 0}},
                       0, 0.3f, 0.1f);
         Material core = lamp({255, 206, 96}, 1.2f);
         t.model.use(core);
         ridgedStar(t.model, {0, 0.6f, 0.14f}, 0.25f, 0.1f);
       }},
      {"soul_fragment",
       [](Thing& t, Colour) {
         Material fire = paint({226, 70, 36}, 1);
         fire.glow = 0.35f;
         fire.wear = 1.5f;
         t.model.use(fire);
         for (int i = 0; i < 4; ++i) {
           const float x = -0.5f + 0.34f * i, h = i == 1 ? 1.4f : i == 2 ? 1.05f : 0.7f;
           t.model.block({x, 0, 0.1f * (i % 2)}, {0.36f, h * 0.7f, 0.36f}, 1.15f, 1.15f, x * 0.3f);
           t.model.block({x + x * 0.3f, h * 0.7f, 0.1f * (i % 2)}, {0.41f, h * 0.35f, 0.41f}, 0.05f,
                         0.05f);
         }
       }},
      {"advance_material",
       [](Thing& t, Colour) {
         t.isFlat = true;
         t.model.use(kBrassMetal);
         gearWheel(t.model, {-0.2f, 0.7f, 0}, 0.66f, 0.24f);
         t.model.use(kSteel);
         gearWheel(t.model, {0.52f, 0.4f, 0.2f}, 0.4f, 0.24f);
         t.model.use(kRedPaint);
         ridgedStar(t.model, {-0.2f, 0.7f, 0.12f}, 0.3f, 0.12f);
       }},
      {"gear",
       [](Thing& t, Colour) {
         t.isFlat = true;
         t.model.use(kSteel);
         gearWheel(t.model, {0, 0.75f, 0}, 0.75f, 0.3f);
       }},
      {"supply_point",
       [](Thing& t, Colour) {
         Model box;
         crate(box, false);
         t.model.join(box, {}, 12, 0.85f);
         t.model.use(worn(paint({214, 200, 160}, 0.15f)));
         t.model.lathe({0, 1.5f, 0}, {0, 1, 0},
                       {{0.95f, 0}, {0.88f, 0.28f}, {0.6f, 0.55f}, {0, 0.66f}}, 16);
         t.model.use(kRedPaint);
         t.model.lathe({0, 1.78f, 0}, {0, 1, 0}, {{0.89f, 0}, {0.77f, 0.13f}}, 16);
         t.model.use(kDark);
         for (int i = 0; i < 6; ++i)
           t.model.tube({std::cos(i * 1.05f) * 0.92f, 1.5f, std::sin(i * 1.05f) * 0.92f},
                        {0, 0.6f, 0}, 0.015f, 4);
       }},
      {"order_silver",
       [](Thing& t, Colour) {
         t.isFlat = true;
         scroll(t.model, kSilverMetal);
       }},
      {"order_gold",
       [](Thing& t, Colour) {
         t.isFlat = true;
         scroll(t.model, kGoldMetal);
       }},
      {"letter",
       [](Thing& t, Colour) {
         t.isFlat = true;
         t.model.use(kPage);
         t.model.box({0, 0.5f, 0}, {1.55f, 1, 0.08f});
         t.model.use(paint(shade(kPaper, -0.22), 0.05f));
         t.model.prism({{-0.77f, 1, 0}, {0.77f, 1, 0}, {0, 0.42f, 0}}, 0.05f, 0.03f);
         t.model.use(kRedPaint);
         t.model.lathe({0, 0.48f, 0.06f}, {0, 0, 1}, {{0.19f, 0}, {0.18f, 0.06f}, {0, 0.07f}}, 18);
       }},
      {"map",
       [](Thing& t, Colour) {
         t.model.use(
             pattern(Pattern::Ground, {206, 190, 138}, {150, 160, 100}, {196, 164, 108}, 0.5f));
         t.model.box({0, 0.02f, 0}, {1.7f, 0.04f, 1.15f});
         for (const float x : {-0.85f, 0.85f})
           t.model.tube({x, 0.1f, -0.6f}, {x, 0.1f, 0.6f}, 0.12f, 16);
         t.model.use(kRedPaint);
         for (int i = 0; i < 5; ++i)
           t.model.box({-0.55f + i * 0.2f, 0.05f, 0.2f - i * 0.1f}, {0.13f, 0.02f, 0.05f});
         t.model.lathe({0.5f, 0.05f, -0.25f}, {0, 1, 0}, {{0.12f, 0}, {0, 0.5f}}, 10);
       }},
      {"helmet",
       [](Thing& t, Colour) {
         t.model.use(kOlive);
         t.model.lathe({0, 0.3f, 0}, {0, 1, 0},
                       {{0.86f, -0.12f},
                        {0.76f, 0.06f},
                        {0.7f, 0.4f},
                        {0.48f, 0.7f},
                        {0.2f, 0.82f},
                        {0, 0.84f}},
                       32);
         t.model.use(kLeather);
         t.model.lathe({0, 0.26f, 0}, {0, 1, 0}, {{0.775f, 0.08f}, {0.765f, 0.18f}}, 32);
         t.model.use(kRedPaint);
         ridgedStar(t.model, {0, 0.68f, 0.66f}, 0.2f, 0.08f);
       }},
      {"officer",
       [](Thing& t, Colour) {  // a cap
         t.model.use(kOlive);
         t.model.lathe({0, 0.2f, 0}, {0, 1, 0.12f},
                       {{0.6f, 0}, {0.6f, 0.3f}, {0.92f, 0.62f}, {0.86f, 0.72f}, {0, 0.8f}}, 32);
         t.model.use(kRedPaint);
         t.model.lathe({0, 0.2f, 0}, {0, 1, 0.12f}, {{0.62f, 0.02f}, {0.62f, 0.26f}}, 32);
         t.model.use(paint({24, 22, 20}, 0.95f));
         t.model.ball({0, 0.17f, 0.5f}, {0.5f, 0.07f, 0.36f}, 20);
         t.model.use(kGoldMetal);
         ridgedStar(t.model, {0, 0.4f, 0.65f}, 0.19f, 0.08f);
       }},
      {"shell",
       [](Thing& t, Colour) {
         shell(t.model, {-0.42f, 0, 0}, {0, 1, 0}, 1);
         shell(t.model, {0.05f, 0, 0.1f}, {0, 1, 0}, 1);
         shell(t.model, {0.95f, 0.2f, 0.45f}, {-0.95f, 0.05f, 0.3f}, 0.95f);
       }},
      {"gun",
       [](Thing& t, Colour) {
         Model& m = t.model;
         m.use(kSteel);
         m.lathe({-0.8f, 0.35f, 0}, {1, 0.34f, 0},
                 {{0, 0},
                  {0.26f, 0},
                  {0.26f, 0.5f},
                  {0.19f, 0.56f},
                  {0.16f, 1.1f},
                  {0.11f, 1.16f},
                  {0.09f, 2},
                  {0.15f, 2.02f},
                  {0.15f, 2.12f},
                  {0.1f, 2.14f},
                  {0.1f, 2.2f},
                  {0.15f, 2.22f},
                  {0.15f, 2.34f},
                  {0.06f, 2.34f}},
                 24);
         m.use(kOlive);
         m.block({-0.5f, 0, 0}, {0.75f, 0.62f, 0.72f}, 0.7f, 0.8f);
         m.use(kBrassMetal);
         m.lathe({-0.45f, 0.38f, 0.36f}, {0, 0, 1}, {{0.2f, 0}, {0.2f, 0.07f}, {0, 0.08f}}, 18);
       }},
      {"armour",
       [](Thing& t, Colour) {
         t.isFlat = true;
         t.model.use(kSteel);
         t.model.prism({{-0.62f, 1.35f, 0},
                        {0.62f, 1.35f, 0},
                        {0.62f, 0.62f, 0},
                        {0.4f, 0.25f, 0},
                        {0, 0, 0},
                        {-0.4f, 0.25f, 0},
                        {-0.62f, 0.62f, 0}},
                       0, 0.28f, 0.07f);
         t.model.use(kOlive);
         t.model.prism({{-0.45f, 1.2f, 0},
                        {0.45f, 1.2f, 0},
                        {0.45f, 0.66f, 0},
                        {0.3f, 0.38f, 0},
                        {0, 0.19f, 0},
                        {-0.3f, 0.38f, 0},
                        {-0.45f, 0.66f, 0}},
                       0.12f, 0.12f, 0.03f);
         t.model.use(kBrassMetal);
         for (const auto& [x, y] : {std::pair{-0.53f, 1.27f},
                                    {0.53f, 1.27f},
                                    {-0.53f, 0.72f},
                                    {0.53f, 0.72f},
                                    {0.f, 0.09f}})
           t.model.ball({x, y, 0.14f}, {0.06f, 0.06f, 0.05f}, 10);
         ridgedStar(t.model, {0, 0.75f, 0.18f}, 0.3f, 0.08f);
       }},
      {"engine",
       [](Thing& t, Colour) {
         Model& m = t.model;
         m.use(kSteel);
         m.block({0, 0, 0}, {1.4f, 0.62f, 0.72f}, 1, 0.8f);
         for (const float side : {-1.f, 1.f})
           for (int i = 0; i < 4; ++i) {
             const Vector p{-0.5f + i * 0.33f, 0.5f, side * 0.2f}, up{0, 1, side * 0.75f};
             m.use(kIron);
             m.lathe(p, up,
                     {{0.15f, 0},
                      {0.15f, 0.1f},
                      {0.18f, 0.12f},
                      {0.15f, 0.14f},
                      {0.18f, 0.2f},
                      {0.15f, 0.22f},
                      {0.18f, 0.28f},
                      {0.14f, 0.32f},
                      {0.14f, 0.44f},
                      {0, 0.46f}},
                     14);
             m.use(worn(metal({190, 104, 62}, 0.6f)));
             m.tube(p + up * 0.2f, p + Vector{0, -0.1f, side * 0.42f}, 0.045f, 8);
           }
         m.use(kRedPaint);
         m.lathe({0.72f, 0.36f, 0}, {1, 0, 0},
                 {{0.3f, 0}, {0.3f, 0.08f}, {0.1f, 0.1f}, {0.1f, 0.2f}, {0, 0.2f}}, 22);
       }},
      {"oil",
       [](Thing& t, Colour) {
         t.model.use(kRedPaint);
         t.model.lathe({}, {0, 1, 0},
                       {{0, 0},
                        {0.52f, 0},
                        {0.52f, 0.42f},
                        {0.56f, 0.46f},
                        {0.52f, 0.5f},
                        {0.52f, 0.94f},
                        {0.56f, 0.98f},
                        {0.52f, 1.02f},
                        {0.52f, 1.44f},
                        {0.48f, 1.46f},
                        {0.46f, 1.4f},
                        {0, 1.4f}},
                       30);
         t.model.use(kBrassMetal);
         t.model.lathe({0.2f, 1.38f, 0.12f}, {0, 1, 0}, {{0.1f, 0}, {0.1f, 0.1f}, {0, 0.1f}}, 12);
         t.model.use(kDark);
         t.model.ball({0, 0.7f, 0.5f}, {0.14f, 0.2f, 0.06f}, 14);
       }},
      {"pickaxe",
       [](Thing& t, Colour) {
         t.isFlat = true;
         t.model.use(kWood);
         t.model.tube({-0.55f, 0.05f, 0}, {0.35f, 1.25f, 0}, 0.07f, 10);
         t.model.use(kSteel);
         t.model.prism({{-0.35f, 1.42f, 0},
                        {0.1f, 1.38f, 0},
                        {0.5f, 1.08f, 0},
                        {0.86f, 0.42f, 0},
                        {0.62f, 0.82f, 0},
                        {0.34f, 1.02f, 0},
                        {0.12f, 1.2f, 0}},
                       0, 0.14f, 0.03f);
         t.model.use(kGoldMetal);
         for (int i = 0; i < 4; ++i)
           t.model.ball({-0.1f + i * 0.22f, 0.12f, 0.12f * (i % 2)}, {0.17f, 0.14f, 0.15f}, 7);
       }},
      {"swords",
       [](Thing& t, Colour) {
         t.isFlat = true;
         for (const float s : {-1.f, 1.f}) {
           const float z = s * 0.05f;
           t.model.use(kSilverMetal);
           t.model.prism({{-s * 0.42f, 0.32f, 0},
                          {-s * 0.34f, 0.25f, 0},
                          {s * 0.62f, 1.2f, 0},
                          {s * 0.74f, 1.46f, 0},
                          {s * 0.5f, 1.34f, 0}},
                         z, 0.08f, 0.025f);
           t.model.use(kGoldMetal);
           t.model.tube({-s * 0.56f, 0.44f, z}, {-s * 0.2f, 0.12f, z}, 0.05f, 10);
           t.model.ball({-s * 0.68f, 0.02f, z}, {0.08f, 0.08f, 0.08f}, 10);
           t.model.use(kLeather);
           t.model.tube({-s * 0.4f, 0.27f, z}, {-s * 0.66f, 0.04f, z}, 0.055f, 10);
         }
       }},
      {"target",
       [](Thing& t, Colour) {
         t.isFlat = true;
         for (int i = 0; i < 5; ++i) {
           t.model.use(worn(paint(i % 2 ? Colour{236, 224, 192} : kRed, 0.2f)));
           t.model.lathe({0, 0.75f, i * 0.03f}, {0, 0, 1},
                         {{0.75f - i * 0.15f, 0}, {0.75f - i * 0.15f, 0.08f}, {0, 0.08f}}, 32);
         }
         t.model.use(kBrassMetal);
         t.model.lathe({0.05f, 0.78f, 0.2f}, {0.5f, 0.45f, 1},
                       {{0.05f, 0}, {0.05f, 0.5f}, {0, 0.6f}}, 10);
       }},
      {"flag",
       [](Thing& t, Colour) {
         t.isFlat = true;
         addFlag(t.model, {-0.5f, 0, 0}, 1.9f, kRed);
         t.model.use(kGoldMetal);
         t.model.tube({-0.5f, 0, 0}, {-0.5f, 1.95f, 0}, 0.04f, 8);
         t.model.ball({-0.5f, 1.98f, 0}, {0.08f, 0.08f, 0.08f}, 10);
       }},
      {"truck",
       [](Thing& t, Colour) {
         addTruck(t.model, {}, -90, {104, 108, 66});
       }},
      {"tank", [](Thing& t, Colour) { addTankVehicle(t.model, "heavy", {}, -118); }},
      {"seal",
       [](Thing& t, Colour) {
         t.isFlat = true;
         t.model.use(kRedPaint);
         ridgedStar(t.model, {0, 0.75f, -0.1f}, 0.8f, 0.1f, 12, 0.86f);
         t.model.use(kGoldMetal);
         coin(t.model, {0, 0.75f, -0.02f}, {0, 0, 1}, 0.56f, 0.12f);
         ridgedStar(t.model, {0, 0.75f, 0.08f}, 0.36f, 0.1f);
       }},
      {"star",
       [](Thing& t, Colour) {
         t.isFlat = true;
         t.model.use(kGoldMetal);
         ridgedStar(t.model, {0, 0.75f, 0}, 0.9f, 0.3f, 5, 0.44f);
       }},
      {"training",
       [](Thing& t, Colour) {
         t.isFlat = true;
         t.model.use(kSteel);
         gearWheel(t.model, {0, 0.7f, -0.1f}, 0.72f, 0.2f);
         t.model.use(kGoldMetal);
         for (const float y : {0.35f, 0.72f})
           t.model.prism({{-0.4f, y, 0},
                          {0, y + 0.34f, 0},
                          {0.4f, y, 0},
                          {0.4f, y + 0.2f, 0},
                          {0, y + 0.54f, 0},
                          {-0.4f, y + 0.2f, 0}},
                         0.1f, 0.16f, 0.03f);
       }},
      {"pot", [](Thing& t, Colour) { pot(t.model, false); }},
      {"pot_open", [](Thing& t, Colour) { pot(t.model, true); }},
      {"chicken",
       [](Thing& t, Colour) {
         t.model.use(kSilverMetal);
         t.model.lathe({}, {0, 1, 0},
                       {{0, 0}, {0.6f, 0}, {1, 0.14f}, {1.02f, 0.18f}, {0.7f, 0.1f}, {0, 0.1f}},
                       36);
         t.model.use(paint({190, 104, 36}, 0.8f));
         t.model.ball({0, 0.45f, 0}, {0.56f, 0.38f, 0.44f}, 22);
         for (const float z : {-1.f, 1.f}) {
           t.model.ball({0.34f, 0.42f, z * 0.36f}, {0.3f, 0.22f, 0.16f}, 16);
           t.model.ball({-0.2f, 0.5f, z * 0.42f}, {0.26f, 0.13f, 0.1f}, 14);
         }
         t.model.use(paint({238, 226, 196}, 0.4f));
         for (const float z : {-1.f, 1.f})
           t.model.tube({0.6f, 0.48f, z * 0.34f}, {0.86f, 0.58f, z * 0.32f}, 0.05f, 10);
         t.model.use(paint({84, 132, 44}, 0.3f));
         for (int i = 0; i < 9; ++i)
           t.model.ball({std::cos(i * 0.7f) * 0.74f, 0.18f, std::sin(i * 0.7f) * 0.74f},
                        {0.16f, 0.06f, 0.13f}, 8);
       }},
      {"diamonds",
       [](Thing& t, Colour) {
         const Model gem = thing("diamond", {}).model;
         const float places[][4] = {{-0.7f, 0, 0.1f, 0.62f},
                                    {0.7f, 0, 0, 0.66f},
                                    {0, 0, 0.55f, 0.58f},
                                    {0, 0.42f, -0.1f, 0.8f}};
         for (const auto& [x, y, z, size] : places) t.model.join(gem, {x, y, z}, x * 40, size);
       }},
      {"loudspeaker",
       [](Thing& t, Colour) {
         t.model.use(kRedPaint);
         t.model.lathe({-0.6f, 0.5f, 0}, {1, 0.25f, 0.3f},
                       {{0.16f, 0}, {0.18f, 0.3f}, {0.26f, 0.7f}, {0.46f, 1.1f}, {0.7f, 1.35f}},
                       30);
         t.model.use(kGoldMetal);
         t.model.lathe({-0.6f, 0.5f, 0}, {1, 0.25f, 0.3f},
                       {{0.69f, 1.33f}, {0.76f, 1.36f}, {0.7f, 1.42f}, {0.3f, 0.9f}, {0, 0.8f}},
                       30);
         t.model.use(kIron);
         t.model.tube({-0.35f, 0.5f, 0.1f}, {-0.4f, 0, 0.1f}, 0.08f, 10);
       }},
      {"mine", [](Thing& t, Colour ore) { addMineWorks(t.model, {}, ore); }},
      {"trophy",
       [](Thing& t, Colour) {
         t.model.use(kWood);
         t.model.block({}, {0.8f, 0.2f, 0.8f}, 0.9f, 0.9f);
         t.model.use(kGoldMetal);
         t.model.lathe({0, 0.2f, 0}, {0, 1, 0},
                       {{0.32f, 0},
                        {0.28f, 0.06f},
                        {0.08f, 0.16f},
                        {0.09f, 0.4f},
                        {0.3f, 0.56f},
                        {0.46f, 0.85f},
                        {0.5f, 1.2f},
                        {0.52f, 1.22f},
                        {0.44f, 1.2f},
                        {0, 0.9f}},
                       30);
         for (const float side : {-1.f, 1.f})
           for (int i = 0; i < 8; ++i) {
             const auto at = [&](int k) {
               return Vector{side * (0.46f + 0.3f * std::sin(k * 0.39f)),
                             0.9f + 0.36f * std::cos(k * 0.39f), 0};
             };
             t.model.tube(at(i), at(i + 1), 0.05f, 8);
           }
         t.model.use(kRedPaint);
         ridgedStar(t.model, {0, 1.12f, 0.46f}, 0.26f, 0.08f);
       }},
      {"clipboard",
       [](Thing& t, Colour) {
         t.isFlat = true;
         t.model.use(kLeather);
         t.model.box({0, 0.72f, 0}, {1.12f, 1.44f, 0.08f});
         t.model.use(kPage);
         t.model.box({0, 0.66f, 0.05f}, {0.96f, 1.22f, 0.04f});
         t.model.use(kSteel);
         t.model.box({0, 1.37f, 0.08f}, {0.5f, 0.16f, 0.1f});
         t.model.use(paint({86, 70, 54}));
         for (int i = 0; i < 4; ++i)
           t.model.box({0.12f, 1.08f - i * 0.26f, 0.08f}, {0.52f, 0.06f, 0.02f});
         t.model.use(worn(paint({60, 130, 50}, 0.3f)));
         for (int i = 0; i < 3; ++i)
           t.model.prism({{-0.4f, 1.1f - i * 0.26f, 0},
                          {-0.32f, 1 - i * 0.26f, 0},
                          {-0.16f, 1.2f - i * 0.26f, 0},
                          {-0.31f, 1.07f - i * 0.26f, 0}},
                         0.09f, 0.04f);
       }},
      {"hammer",
       [](Thing& t, Colour) {  // takes things to pieces
         t.isFlat = true;
         t.model.use(kSteel);
         gearWheel(t.model, {0.25f, 0.5f, -0.15f}, 0.5f, 0.16f);
         t.model.use(kWood);
         t.model.tube({0.5f, 0.02f, 0.1f}, {-0.3f, 1.05f, 0.1f}, 0.07f, 10);
         t.model.use(kIron);
         Model head;
         head.use(kIron);
         head.box({}, {0.85f, 0.32f, 0.32f});
         head.use(kBrassMetal);
         for (const float x : {-0.44f, 0.44f}) head.box({x, 0, 0}, {0.1f, 0.38f, 0.38f});
         for (Triangle& tri : head.triangles)
           for (int i = 0; i < 3; ++i) {
             const auto turn = [](Vector v) {
               return Vector{v.x * 0.79f - v.y * 0.61f, v.x * 0.61f + v.y * 0.79f, v.z};
             };
             tri.corner[i] = turn(tri.corner[i]);
             tri.normal[i] = turn(tri.normal[i]);
           }
         t.model.join(head, {-0.34f, 1.1f, 0.1f});
       }},
      {"shield",
       [](Thing& t, Colour) {
         t.isFlat = true;
         t.model.use(kSilverMetal);
         for (const float s : {-1.f, 1.f})
           t.model.prism({{-s * 0.72f, 0.08f, 0},
                          {-s * 0.62f, 0, 0},
                          {s * 0.72f, 1.4f, 0},
                          {s * 0.62f, 1.48f, 0}},
                         -0.14f, 0.07f);
         t.model.use(kGoldMetal);
         t.model.prism({{-0.56f, 1.3f, 0},
                        {0, 1.42f, 0},
                        {0.56f, 1.3f, 0},
                        {0.52f, 0.6f, 0},
                        {0, 0.02f, 0},
                        {-0.52f, 0.6f, 0}},
                       0, 0.2f, 0.05f);
         t.model.use(kRedPaint);
         t.model.prism({{-0.43f, 1.18f, 0},
                        {0, 1.28f, 0},
                        {0.43f, 1.18f, 0},
                        {0.4f, 0.65f, 0},
                        {0, 0.2f, 0},
                        {-0.4f, 0.65f, 0}},
                       0.09f, 0.08f, 0.02f);
         t.model.use(kGoldMetal);
         ridgedStar(t.model, {0, 0.82f, 0.13f}, 0.32f, 0.1f);
       }},
      {"epaulette",
       [](Thing& t, Colour) {
         t.isFlat = true;
         t.model.use(worn(paint({64, 78, 52}, 0.2f)));
         t.model.prism(
             {{-0.42f, 0, 0}, {0.42f, 0, 0}, {0.42f, 1.2f, 0}, {0, 1.5f, 0}, {-0.42f, 1.2f, 0}}, 0,
             0.14f, 0.03f);
         t.model.use(kRedPaint);
         for (const float x : {-0.15f, 0.15f}) t.model.box({x, 0.58f, 0.08f}, {0.07f, 1.1f, 0.02f});
         t.model.use(kGoldMetal);
         for (int i = 0; i < 3; ++i)
           ridgedStar(t.model, {0, 0.22f + i * 0.34f, 0.09f}, 0.2f, 0.08f);
         t.model.ball({0, 1.24f, 0.08f}, {0.09f, 0.09f, 0.07f}, 12);
       }},
      {"formation",
       [](Thing& t, Colour) {
         t.model.use(
             pattern(Pattern::Ground, {206, 190, 138}, {150, 160, 100}, {196, 164, 108}, 0.5f));
         t.model.box({0, 0.03f, 0}, {1.9f, 0.06f, 1.5f});
         for (int i = 0; i < 5; ++i) {
           t.model.use(i ? kOlive : kRedPaint);
           t.model.lathe({-0.6f + 0.6f * (i % 3), 0.06f, -0.35f + 0.7f * (i / 3)}, {0, 1, 0},
                         {{0.19f, 0},
                          {0.17f, 0.08f},
                          {0.07f, 0.16f},
                          {0.06f, 0.34f},
                          {0.14f, 0.44f},
                          {0.12f, 0.56f},
                          {0, 0.62f}},
                         16);
         }
         addFlag(t.model, {0.65f, 0.06f, 0.35f}, 0.9f, kRed);
       }},
      {"camp",
       [](Thing& t, Colour) {
         addTent(t.model, {-1.2f, 0, 0.4f}, 3.6f, 30);
         addTent(t.model, {1.6f, 0, -0.8f}, 3, 60);
         addFlag(t.model, {0.6f, 0, 1.6f}, 3.6f, kRed);
         addCrates(t.model, {1.2f, 0, 1.4f}, 2);
         addSandbags(t.model, {-2.4f, 0, 2.6f}, {2.6f, 0, 3.4f}, 2);
       }},
      {"busy",
       [](Thing& t, Colour) {  // turns while one waits
         t.isFlat = t.isFront = true;
         t.model.use(kBrassMetal);
         gearWheel(t.model, {0, 0.75f, 0}, 0.75f, 0.26f);
         t.model.use(kOlive);
         t.model.lathe({0, 0.75f, 0}, {0, 0, 1}, {{0.5f, 0.1f}, {0.48f, 0.2f}, {0, 0.2f}}, 40);
         t.model.use(kRedPaint);
         ridgedStar(t.model, {0, 0.75f, 0.2f}, 0.4f, 0.16f);
       }},
      {"binoculars",
       [](Thing& t, Colour) {
         for (const float s : {-1.f, 1.f}) {
           t.model.use(kDark);
           t.model.lathe({s * 0.32f, 0.3f, -0.6f}, {s * 0.06f, 0, 1},
                         {{0.2f, 0},
                          {0.2f, 0.3f},
                          {0.24f, 0.5f},
                          {0.32f, 0.8f},
                          {0.32f, 1.25f},
                          {0.26f, 1.25f}},
                         24);
           t.model.use(paint({90, 150, 190}, 1));
           t.model.ball({s * 0.39f, 0.3f, 0.62f}, {0.26f, 0.26f, 0.06f}, 18);
           t.model.use(kBrassMetal);
           t.model.lathe({s * 0.38f, 0.3f, 0.5f}, {s * 0.06f, 0, 1}, {{0.33f, 0}, {0.33f, 0.08f}},
                         24);
         }
         t.model.use(kDark);
         t.model.box({0, 0.32f, -0.15f}, {0.4f, 0.12f, 0.5f});
       }},
      {"lamp",
       [](Thing& t, Colour) {
         t.model.use(kBrassMetal);
         t.model.lathe({}, {0, 1, 0},
                       {{0, 0}, {0.4f, 0}, {0.38f, 0.08f}, {0.08f, 0.14f}, {0.06f, 1.05f}}, 22);
         t.model.use(worn(paint({40, 84, 58}, 0.6f)));
         t.model.lathe({0, 0.95f, 0}, {0, 1, 0},
                       {{0.58f, 0}, {0.46f, 0.26f}, {0.2f, 0.36f}, {0, 0.38f}}, 26);
         t.model.use(lamp({255, 214, 140}, 6));
         t.model.ball({0, 0.97f, 0}, {0.22f, 0.12f, 0.22f}, 12);
       }},
      {"radio",
       [](Thing& t, Colour) {
         Model& m = t.model;
         m.use(kOlive);
         m.box({0, 0.5f, 0}, {1.6f, 1, 0.7f});
         m.use(kIron);
         m.box({-0.3f, 0.5f, 0.36f}, {0.8f, 0.72f, 0.04f});
         m.use(lamp({255, 196, 104}, 1.2f));
         m.lathe({0.45f, 0.68f, 0.35f}, {0, 0, 1}, {{0.22f, 0}, {0.2f, 0.04f}, {0, 0.04f}}, 20);
         m.use(kBrassMetal);
         for (int i = 0; i < 3; ++i)
           m.lathe({0.25f + i * 0.2f, 0.25f, 0.35f}, {0, 0, 1},
                   {{0.08f, 0}, {0.07f, 0.08f}, {0, 0.08f}}, 12);
         m.tube({0.7f, 1, -0.2f}, {0.9f, 2.4f, -0.2f}, 0.02f, 5);
       }},
      {"cards",
       [](Thing& t, Colour) {
         for (int i = 0; i < 6; ++i) {
           t.model.use(paint(i % 2 ? kPaper : Colour{238, 232, 214}, 0.2f));
           t.model.place({0.32f * (i % 3) - 0.3f, 0.02f + i * 0.012f, 0.3f * (i / 3)}, i * 37.f);
           t.model.box({}, {0.36f, 0.01f, 0.52f});
           t.model.use(i % 2 ? kRedPaint : kDark);
           t.model.box({0, 0.01f, 0}, {0.1f, 0.01f, 0.12f});
         }
         t.model.place({});
       }},
      {"book_open",
       [](Thing& t, Colour) {
         t.model.use(kLeather);
         t.model.box({0, 0.02f, 0}, {1.7f, 0.04f, 1.15f});
         t.model.use(kPage);
         for (const float s : {-1.f, 1.f})
           t.model.prism({{0, 0.1f, 0},
                          {s * 0.3f, 0.17f, 0},
                          {s * 0.8f, 0.1f, 0},
                          {s * 0.8f, 0.04f, 0},
                          {0, 0.04f, 0}},
                         0, 1.08f);
         t.model.use(paint({70, 56, 44}));
         for (const float s : {-1.f, 1.f})
           for (int i = 0; i < 8; ++i) {
             t.model.place({s * 0.48f, 0.152f, -0.42f + i * 0.12f}, 0, 1, s * -7);
             t.model.box({}, {0.5f, 0.008f, 0.025f});
           }
         t.model.place({});
       }},
      {"flask",
       [](Thing& t, Colour) {  // of the laboratory
         t.model.use(paint({96, 196, 150}, 1));
         t.model.lathe(
             {}, {0, 1, 0},
             {{0, 0}, {0.45f, 0}, {0.46f, 0.08f}, {0.12f, 0.8f}, {0.12f, 1.15f}, {0.16f, 1.17f}},
             24);
       }},
      {"wrench",
       [](Thing& t, Colour) {
         t.model.use(kSteel);
         t.model.box({0, 0.06f, 0}, {1.3f, 0.1f, 0.17f});
         for (const float s : {-1.f, 1.f}) {
           t.model.box({0.72f, 0.06f, s * 0.15f}, {0.3f, 0.12f, 0.13f});
           t.model.lathe({-0.68f, 0.01f, 0}, {0, 1, 0}, {{0.2f, 0}, {0.2f, 0.12f}, {0.1f, 0.12f}},
                         18);
         }
       }},
  };
  return all;
}

}  // namespace

bool hasThing(const std::string& name) {
  return makers().count(name) > 0;
}

Thing thing(const std::string& name, Colour colour) {
  Thing result;
  makers().at(name)(result, colour);
  return result;
}
