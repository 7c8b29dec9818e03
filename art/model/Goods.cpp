#include "model/Goods.h"

#include <cmath>

#include "model/Props.h"
#include "model/Vehicles.h"

namespace {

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

// It waves for luck and holds a coin.
void luckyCat(Model& m, const Material& body) {
  m.use(body);
  m.lathe({0, 0, 0}, {0, 1, 0},
          {{0, 0}, {0.46f, 0}, {0.52f, 0.12f}, {0.5f, 0.4f}, {0.38f, 0.72f}, {0.3f, 0.84f}}, 32);
  m.ball({0, 1.08f, 0.04f}, {0.5f, 0.41f, 0.4f}, 32);
  for (const float s : {-1.f, 1.f}) {
    m.prism({{s * 0.1f, 1.36f, 0}, {s * 0.47f, 1.18f, 0}, {s * 0.44f, 1.68f, 0}}, 0.02f, 0.16f,
            0.05f);
    m.ball({s * 0.3f, 0.07f, 0.36f}, {0.18f, 0.11f, 0.2f}, 16);
  }
  m.tube({0.36f, 0.6f, 0.12f}, {0.64f, 0.98f, 0.2f}, 0.13f, 14);  // the paw that waves
  m.tube({0.64f, 0.98f, 0.2f}, {0.64f, 1.3f, 0.24f}, 0.12f, 14);
  m.ball({0.64f, 1.36f, 0.27f}, {0.16f, 0.17f, 0.15f}, 16);
  m.tube({-0.4f, 0.58f, 0.16f}, {-0.26f, 0.44f, 0.46f}, 0.12f, 14);
  m.use(kRedPaint);
  m.lathe({0, 0.74f, 0.02f}, {0, 1, 0}, {{0.36f, 0}, {0.4f, 0.05f}, {0.36f, 0.1f}}, 28);
  for (const float s : {-1.f, 1.f})
    m.prism({{s * 0.2f, 1.36f, 0}, {s * 0.41f, 1.24f, 0}, {s * 0.4f, 1.54f, 0}}, 0.1f, 0.04f);
  m.use(kGoldMetal);
  m.ball({0, 0.72f, 0.42f}, {0.09f, 0.09f, 0.08f}, 14);
  coin(m, {0, 0.38f, 0.46f}, {0, 0.1f, 1}, 0.25f, 0.08f);
  m.use(kRedPaint);
  ridgedStar(m, {0, 0.385f, 0.52f}, 0.16f, 0.05f);
  m.use(kDark);
  for (const float s : {-1.f, 1.f}) {
    for (int i = 0; i < 6; ++i) {  // eyes closed with joy
      const auto at = [&](int k) {
        const float a = 0.5f + k * 0.36f;
        return Vector{s * 0.2f + 0.11f * std::cos(a), 1.08f + 0.1f * std::sin(a), 0.42f};
      };
      m.tube(at(i), at(i + 1), 0.022f, 6);
    }
    for (const float up : {0.f, 0.08f})
      m.tube({s * 0.3f, 0.96f + up, 0.37f}, {s * 0.56f, 0.93f + up * 1.7f, 0.3f}, 0.012f, 5);
    m.tube({0, 0.95f, 0.45f}, {s * 0.08f, 0.9f, 0.43f}, 0.018f, 6);
  }
  m.use(kRedPaint);
  m.ball({0, 0.99f, 0.44f}, {0.05f, 0.035f, 0.04f}, 10);
}

// Diamonds at places to the right, up and towards us.
void heap(Thing& t, float span, float size, const std::vector<Vector>& places) {
  const Model gem = thing("diamond", {}).model;
  for (const Vector& p : places)
    t.model.join(gem,
                 Vector{0.85f, 0, -0.53f} * p.x + Vector{0, p.y, 0} + Vector{0.53f, 0, 0.85f} * p.z,
                 p.x * 40, size);
  t.span = span;
  t.middle = {0.2f, span * 0.17f, -0.12f};  // leaves room for a price
}

}  // namespace

const ThingMakers& goods() {
  static const ThingMakers all = {
      {"lucky_cat",  // of gold, else of stone in that colour
       [](Thing& t, Colour c) {
         t.isFlat = true;
         luckyCat(t.model, c.red == colour("brass").red ? kGoldMetal : worn(paint(c, 0.9f)));
       }},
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
      {"medicine",
       [](Thing& t, Colour) {
         t.model.use(worn(paint({214, 208, 190}, 0.25f)));
         t.model.box({0, 0.5f, 0}, {1.4f, 1, 0.8f});
         t.model.use(kSteel);
         t.model.box({0, 0.74f, 0}, {1.43f, 0.05f, 0.83f});
         for (const float x : {-0.45f, 0.45f}) t.model.box({x, 0.72f, 0.42f}, {0.16f, 0.2f, 0.05f});
         t.model.tube({-0.3f, 1.16f, 0}, {0.3f, 1.16f, 0}, 0.05f, 10);
         for (const float x : {-0.3f, 0.3f}) t.model.tube({x, 1, 0}, {x, 1.16f, 0}, 0.05f, 10);
         t.model.use(paint({58, 128, 62}, 0.2f));
         t.model.box({0, 0.36f, 0.41f}, {0.5f, 0.17f, 0.03f});
         t.model.box({0, 0.36f, 0.41f}, {0.17f, 0.5f, 0.03f});
       }},
      {"sheaf",  // of wheat, bound in its middle
       [](Thing& t, Colour) {
         for (int i = 0; i < 90; ++i) {
           const float out = std::sqrt((i + 0.5f) / 90), a = i * 2.4f;
           const Vector way{std::cos(a) * out, 0, std::sin(a) * out},
               waist = way * 0.2f + Vector{0, 0.62f, 0},
               top = way * 0.62f + Vector{0, 1.3f - 0.16f * out + 0.1f * random(i, 1), 0};
           t.model.use(paint(i % 3 ? Colour{206, 164, 82} : Colour{182, 138, 62}, 0.1f));
           t.model.tube(way * 0.42f, waist, 0.022f, 5);
           t.model.tube(waist, top, 0.022f, 5);
           t.model.use(paint(i % 2 ? Colour{226, 184, 94} : Colour{204, 158, 70}, 0.15f));
           const Vector ear = unit(top - waist);
           t.model.lathe(top, ear, {{0, 0}, {0.06f, 0.08f}, {0.05f, 0.22f}, {0, 0.34f}}, 6);
         }
         t.model.use(kRedPaint);
         t.model.lathe({0, 0.55f, 0}, {0, 1, 0},
                       {{0.2f, 0}, {0.25f, 0.03f}, {0.25f, 0.11f}, {0.2f, 0.14f}}, 24);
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
         t.model.loft(ring(0, 0.02f, 0), ring(0.72f, 0.8f, 0));
         t.model.loft(ring(0.72f, 0.8f, 0), ring(1.02f, 0.48f, 0));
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
      {"diamonds",
       [](Thing& t, Colour) {
         const Model gem = thing("diamond", {}).model;
         const float places[][4] = {{-0.7f, 0, 0.1f, 0.62f},
                                    {0.7f, 0, 0, 0.66f},
                                    {0, 0, 0.55f, 0.58f},
                                    {0, 0.42f, -0.1f, 0.8f}};
         for (const auto& [x, y, z, size] : places) t.model.join(gem, {x, y, z}, x * 40, size);
       }},
      {"diamond_few",
       [](Thing& t, Colour) {
         heap(t, 3.3f, 0.78f, {{-0.45f, 0, 0}, {0.5f, 0, 0.3f}});
       }},
      {"diamond_heap",
       [](Thing& t, Colour) {
         heap(t, 3.3f, 0.58f, {{-0.55f, 0, 0}, {0.55f, 0, 0}, {0, 0, 0.4f}, {0, 0.42f, -0.1f}});
       }},
      {"diamond_heap_more",  // lies before the heap
       [](Thing& t, Colour) {
         heap(t, 3.3f, 0.58f,
              {{-1.1f, 0, 0.3f},
               {1.1f, 0, 0.3f},
               {-0.55f, 0, 0.8f},
               {0.55f, 0, 0.8f},
               {0, 0, 1.2f},
               {-0.42f, 0.5f, 0.35f},
               {0.42f, 0.5f, 0.35f},
               {0, 0.95f, 0}});
       }},
      {"diamond_chest",
       [](Thing& t, Colour) {
         Model chest;
         crate(chest, true, kRed);
         t.model.join(chest, {}, 12, 1.5f);
         heap(t, 4.2f, 0.38f, {{-0.5f, 0.92f, 0.1f}, {0.1f, 0.92f, 0.3f}, {0.6f, 0.92f, 0}});
       }},
      {"diamond_chest_more",  // lies before the chest
       [](Thing& t, Colour) {
         heap(t, 4.2f, 0.38f,
              {{-0.7f, 0.95f, 0.2f},
               {-0.2f, 0.95f, 0.45f},
               {0.35f, 0.95f, 0.4f},
               {0.75f, 0.95f, 0.2f},
               {-0.1f, 1.2f, 0.15f}});
         heap(t, 4.2f, 0.42f, {{-1.3f, 0, 0.8f}, {-0.85f, 0, 1.1f}, {1.2f, 0, 0.9f}});
       }},
      {"diamond_chest_full",
       [](Thing& t, Colour) {
         heap(t, 4.2f, 0.42f,
              {{-0.75f, 0.95f, 0.2f},
               {-0.3f, 0.95f, 0.45f},
               {0.2f, 0.95f, 0.5f},
               {0.7f, 0.95f, 0.3f},
               {-0.5f, 1.22f, 0.1f},
               {0, 1.22f, 0.25f},
               {0.5f, 1.22f, 0.1f},
               {-0.22f, 1.5f, 0},
               {0.28f, 1.5f, 0}});
         heap(t, 4.2f, 0.42f,
              {{-1.45f, 0, 0.7f},
               {-1, 0, 1},
               {-0.5f, 0, 1.25f},
               {0.05f, 0, 1.35f},
               {0.6f, 0, 1.25f},
               {1.1f, 0, 1},
               {1.5f, 0, 0.6f},
               {-0.75f, 0.3f, 1},
               {0.85f, 0.3f, 1}});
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
  };
  return all;
}
