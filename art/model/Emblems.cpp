/*
 * Builds the solid models of coins, medals and signs, kept in a table that maps a name to a
 * function filling a Thing. Such a function first chooses a material with use and then adds
 * shapes, which take the material chosen last, so the order of these calls decides the colours.
 * Most details are layered along z, where a larger value lies further forward. Shapes needed more
 * than once come from ridgedStar, coin, laurel and gearWheel in Forms.cpp. The Colour handed to
 * the functions is left unnamed and has no effect here.
 */
#include "model/Emblems.h"

#include <cmath>

#include "model/Props.h"
#include "model/Vehicles.h"

namespace {

// Shared by medal and reputation, which differ in the metal of the disc and the colour of the
// ribbon. It works from the back forwards: ribbon, stripe, ring, rays, coin, red star. The disc
// material is chosen once and serves the ring, the rays and the coin.
void ribbonMedal(Model& m, const Material& disc, Colour ribbon) {
  m.use(paint(ribbon, 0.1f));
  m.prism(
      {{-0.22f, 1.62f, 0}, {0.22f, 1.62f, 0}, {0.22f, 1.15f, 0}, {0, 0.95f, 0}, {-0.22f, 1.15f, 0}},
      0, 0.06f);
  // The stripe is set 0.02 further forward than the ribbon, is a little thicker and starts 0.01
  // higher, so that its faces do not coincide with those of the ribbon and flicker.
  m.use(paint({232, 214, 160}, 0.1f));
  m.prism({{-0.06f, 1.63f, 0}, {0.06f, 1.63f, 0}, {0.06f, 1.02f, 0}, {-0.06f, 1.02f, 0}}, 0.02f,
          0.07f);
  m.use(disc);
  m.lathe({0, 0.93f, -0.03f}, {0, 0, 1}, {{0.08f, 0}, {0.08f, 0.06f}, {0.05f, 0.06f}}, 14);
  // Eight blunt rays: the notches lie at 0.56 * 0.66 = 0.37, still outside the coin of 0.33 that
  // covers the middle, so the whole zigzag stays in view.
  ridgedStar(m, {0, 0.46f, 0}, 0.56f, 0.2f, 8, 0.66f);
  coin(m, {0, 0.46f, 0.06f}, {0, 0, 1}, 0.33f, 0.1f);
  m.use(kRedPaint);
  ridgedStar(m, {0, 0.46f, 0.14f}, 0.22f, 0.07f);
}

}  // namespace

const ThingMakers& emblems() {
  // Built once, at the first call, and kept until the program ends, so the returned reference
  // stays valid and later calls cost nothing more.
  static const ThingMakers all = {
      {"energy",
       [](Thing& t, Colour) {
         t.isFlat = true;
         t.model.use(worn(metal({66, 88, 58}, 0.45f)));
         // The coin starts at z -0.1, so its sunken field lies at -0.1 + 0.75 * 0.16 = 0.02 and
         // its rim at 0.06. The bolt at 0.14 is in front of both.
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
      {"energy_core",
       [](Thing& t, Colour) {
         t.isFlat = t.isFront = true;
         Model& m = t.model;
         m.use(kSteel);
         gearWheel(m, {0, 0.75f, -0.1f}, 0.75f, 0.26f);
         m.use(lamp({70, 160, 230}, 0.9f));
         m.lathe({0, 0.75f, 0}, {0, 0, 1}, {{0.55f, 0.08f}, {0.55f, 0.12f}, {0, 0.12f}}, 48);
         // This plate of radius 0.47 covers the middle of the blue lamp disc of 0.55, so a glowing
         // ring is left between the two radii. Widening the plate to 0.55 would hide the light.
         m.use(kIron);
         m.lathe({0, 0.75f, 0}, {0, 0, 1}, {{0.47f, 0.1f}, {0.45f, 0.2f}, {0, 0.2f}}, 48);
         m.use(kBrassMetal);
         // Ten rivets, 0.62832 or a tenth of a full turn apart. gearWheel sets its teeth at the
         // same angles, so each rivet sits below a tooth; change both numbers together.
         for (int i = 0; i < 10; ++i)
           m.ball({0.62f * std::cos(i * 0.62832f), 0.75f + 0.62f * std::sin(i * 0.62832f), 0.06f},
                  {0.04f, 0.04f, 0.04f}, 10);
         m.use(lamp({255, 190, 60}, 0.5f));
         m.prism({{0.09f, 1.13f, 0},
                  {-0.22f, 0.71f, 0},
                  {-0.04f, 0.71f, 0},
                  {-0.1f, 0.38f, 0},
                  {0.22f, 0.83f, 0},
                  {0.04f, 0.83f, 0},
                  {0.19f, 1.13f, 0}},
                 0.24f, 0.12f, 0.03f);
       }},
      {"expedition_coin",
       [](Thing& t, Colour) {
         t.isFlat = true;
         t.model.use(worn(metal({196, 116, 62}, 0.65f)));
         coin(t.model, {0, 0.75f, 0}, {0, 0, 1}, 0.75f, 0.2f);
         t.model.use(kGoldMetal);
         // The star's rim lies at 0.15, which is the height of the coin's sunken field, 0.75 *
         // 0.2. Its four-sided points rise from there, and its back disappears into the coin.
         ridgedStar(t.model, {0, 0.75f, 0.15f}, 0.55f, 0.13f, 4, 0.24f);
       }},
      {"cross_coin",
       [](Thing& t, Colour) {
         t.isFlat = true;
         t.model.use(worn(metal({70, 112, 168}, 0.65f)));
         coin(t.model, {0, 0.75f, 0}, {0, 0, 1}, 0.75f, 0.2f);
         t.model.use(kGoldMetal);
         // Two crossed blades, mirrored in x by s. They lie at z 0.18 and 0.22, so that one passes
         // over the other instead of sharing its faces. Mirroring also reverses the direction in
         // which the outline runs.
         for (const float s : {-1.f, 1.f})
           t.model.prism({{-s * 0.4f, 0.27f, 0},
                          {-s * 0.27f, 0.27f, 0},
                          {s * 0.4f, 1.14f, 0},
                          {s * 0.36f, 1.24f, 0},
                          {s * 0.27f, 1.2f, 0}},
                         0.2f + s * 0.02f, 0.08f, 0.02f);
         // The cross-guards. The one on side s belongs to the blade drawn for -s, since a blade
         // has its grip on the side opposite its tip.
         for (const float s : {-1.f, 1.f})
           t.model.tube({s * 0.42f, 0.5f, 0.22f}, {s * 0.16f, 0.28f, 0.22f}, 0.045f, 8);
       }},
      {"silver",
       [](Thing& t, Colour) {
         t.model.use(kSilverMetal);
         // The coins are 0.125 thick but 0.13 apart, which leaves a fine gap that separates them
         // to the eye. Every second one is shifted by 0.03 so that the pile looks stacked by hand.
         for (int i = 0; i < 6; ++i)
           coin(t.model, {-0.3f + 0.03f * (i % 2), 0.13f * i, 0}, {0, 1, 0}, 0.52f, 0.125f);
         for (int i = 0; i < 3; ++i)
           coin(t.model, {0.55f, 0.13f * i, 0.35f}, {0, 1, 0}, 0.5f, 0.125f);
         coin(t.model, {0.42f, 0.5f, 0.84f}, {0.1f, 0.35f, 1}, 0.5f, 0.12f);
         // The coin leans with its axis, but ridgedStar can only lie in the plane of x and y. So
         // the star is merely moved from the coin's middle roughly along that axis, by 0.11 in z
         // and 0.04 in y.
         ridgedStar(t.model, {0.44f, 0.54f, 0.95f}, 0.25f, 0.06f);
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
         // The glow is set before the material is handed to use, as the flame's shape is added
         // straight after that.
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
           // Four splinters at x -0.5, -0.16, 0.18 and 0.52. The second is the tallest with h 1.4,
           // the third has 1.05, the outer two 0.7.
           const float x = -0.5f + 0.34f * i, h = i == 1 ? 1.4f : i == 2 ? 1.05f : 0.7f;
           t.model.block({x, 0, 0.1f * (i % 2)}, {0.36f, h * 0.7f, 0.36f}, 1.15f, 1.15f, x * 0.3f);
           // The tip continues the lower part: it starts at 0.7 h, moved sideways by the same x *
           // 0.3 that the lower part leans, and its width 0.41 matches 0.36 * 1.15 there. For h
           // 1.4 it goes from 0.98 to 1.47. A change to one block needs the same change in the
           // other.
           t.model.block({x + x * 0.3f, h * 0.7f, 0.1f * (i % 2)}, {0.41f, h * 0.35f, 0.41f}, 0.05f,
                         0.05f);
         }
       }},
      {"seal",
       [](Thing& t, Colour) {
         t.isFlat = true;
         t.model.use(kRedPaint);
         // Twelve shallow points like the edge of pressed wax: the notches at 0.8 * 0.86 = 0.69
         // stay outside the golden coin of 0.56.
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
         // Two chevrons, each 0.2 high along its arms. With 0.37 between them a gap of 0.17
         // remains, at the ends (0.55 to 0.72) as in the middle (0.89 to 1.06).
         for (const float y : {0.35f, 0.72f})
           t.model.prism({{-0.4f, y, 0},
                          {0, y + 0.34f, 0},
                          {0.4f, y, 0},
                          {0.4f, y + 0.2f, 0},
                          {0, y + 0.54f, 0},
                          {-0.4f, y + 0.2f, 0}},
                         0.1f, 0.16f, 0.03f);
       }},
      {"trophy",
       [](Thing& t, Colour) {
         t.model.use(kWood);
         t.model.block({}, {0.8f, 0.2f, 0.8f}, 0.9f, 0.9f);
         t.model.use(kGoldMetal);
         // The pairs are radius and height above the foot. After the lip at 1.22 the profile turns
         // inwards and down to 0.9 on the axis, which makes the cup hollow.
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
             // Points on a half ellipse: k 0 is at the top, k 4 furthest out at 0.46 + 0.3 = 0.76,
             // and k 8 (8 * 0.39 = 3.12, nearly half a turn) back at the cup below. Neighbouring
             // tubes share a point, so the handle has no gaps.
             const auto at = [&](int k) {
               return Vector{side * (0.46f + 0.3f * std::sin(k * 0.39f)),
                             0.9f + 0.36f * std::cos(k * 0.39f), 0};
             };
             t.model.tube(at(i), at(i + 1), 0.05f, 8);
           }
         t.model.use(kRedPaint);
         ridgedStar(t.model, {0, 1.12f, 0.46f}, 0.26f, 0.08f);
       }},
      {"shield",
       [](Thing& t, Colour) {
         t.isFlat = true;
         t.model.use(kSilverMetal);
         // Both bars lie at the same depth. They cross behind the shield, which hides the crossing
         // and leaves their ends in view.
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
         // The red field repeats the golden outline at a smaller size and further forward, so that
         // gold remains as a border, 0.56 - 0.43 = 0.13 wide at the upper corners.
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
         // Stars at 0.22, 0.56 and 0.9. The button follows one more step of 0.34 up, at 1.24, so a
         // changed step must be carried over to it.
         for (int i = 0; i < 3; ++i)
           ridgedStar(t.model, {0, 0.22f + i * 0.34f, 0.09f}, 0.2f, 0.08f);
         t.model.ball({0, 1.24f, 0.08f}, {0.09f, 0.09f, 0.07f}, 12);
       }},
      {"swords",
       [](Thing& t, Colour) {
         t.isFlat = true;
         for (const float s : {-1.f, 1.f}) {
           // The swords are 0.1 apart in depth while a blade is 0.08 thick, so they cross without
           // cutting into each other. Guard, pommel and grip use the same z to stay with their
           // blade.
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
         // Discs with radii 0.75, 0.6, 0.45, 0.3 and 0.15, each 0.03 further forward, so the
         // smaller one shows on the larger. Even ones are red, which makes both the edge and the
         // centre red.
         for (int i = 0; i < 5; ++i) {
           t.model.use(worn(paint(i % 2 ? Colour{236, 224, 192} : kRed, 0.2f)));
           t.model.lathe({0, 0.75f, i * 0.03f}, {0, 0, 1},
                         {{0.75f - i * 0.15f, 0}, {0.75f - i * 0.15f, 0.08f}, {0, 0.08f}}, 32);
         }
         t.model.use(kBrassMetal);
         // Starts at z 0.2, the face of the innermost disc (4 * 0.03 + 0.08), and so seems to
         // stick in it.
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
      {"busy",
       [](Thing& t, Colour) {  // turns while one waits
         t.isFlat = t.isFront = true;
         t.model.use(kBrassMetal);
         // The logo in Words.cpp asks iconIn for an icon of this name, so the name is used outside
         // this table too.
         gearWheel(t.model, {0, 0.75f, 0}, 0.75f, 0.26f);
         t.model.use(kOlive);
         t.model.lathe({0, 0.75f, 0}, {0, 0, 1}, {{0.5f, 0.1f}, {0.48f, 0.2f}, {0, 0.2f}}, 40);
         t.model.use(kRedPaint);
         ridgedStar(t.model, {0, 0.75f, 0.2f}, 0.4f, 0.16f);
       }},
      {"gear",
       [](Thing& t, Colour) {
         t.isFlat = true;
         t.model.use(kSteel);
         gearWheel(t.model, {0, 0.75f, 0}, 0.75f, 0.3f);
       }},
      {"advance_material",
       [](Thing& t, Colour) {
         t.isFlat = true;
         t.model.use(kBrassMetal);
         gearWheel(t.model, {-0.2f, 0.7f, 0}, 0.66f, 0.24f);
         t.model.use(kSteel);
         // The outlines overlap, since the centres are 0.78 apart and the radii add up to 1.06.
         // The small wheel is therefore moved 0.2 forward.
         gearWheel(t.model, {0.52f, 0.4f, 0.2f}, 0.4f, 0.24f);
         t.model.use(kRedPaint);
         ridgedStar(t.model, {-0.2f, 0.7f, 0.12f}, 0.3f, 0.12f);
       }},
  };
  return all;
}
