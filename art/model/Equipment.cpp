/*
 * Builds the models of gear, vehicles, kitchen and workshop things, in a table from names to
 * functions that fill a Thing. As with the emblems, use chooses the material for the shapes that
 * follow. Many of these are solid objects that stand on y 0, and several are put together from
 * ready pieces such as tents, crates and flags. Bodies of revolution are given to lathe as pairs
 * of radius and distance along the axis, and parts that belong together repeat the same foot and
 * axis.
 */
#include "model/Equipment.h"

#include <cmath>

#include "model/Props.h"
#include "model/Vehicles.h"

namespace {

// Of the field kitchen.
void pot(Model& m, bool isOpen) {
  m.use(kIron);
  // The profile climbs the outside to the rim and turns back a little way down the inside. It has
  // no inner floor, because the soup or the lid covers the opening.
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
    // The soup is a very flat cone, 0.03 higher in the middle, whose radius of 0.8 reaches the
    // inner wall.
    m.use(paint({176, 92, 34}, 0.9f));
    m.lathe({0, 0.78f, 0}, {0, 1, 0}, {{0.8f, 0}, {0, 0.03f}}, 30);
    // The pieces follow a sunflower spiral: 2.4 radians is close to the golden angle, and a radius
    // growing with the root of i spreads them evenly. The first lies in the middle, the last at
    // 0.16 * 3.32 = 0.53, well inside the soup.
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
    // The lid begins where the pot's rim ends, at 0.1 + 0.86 = 0.96 and with the same radius of
    // 0.9. The profile then narrows to a neck and widens again into the knob.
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

}  // namespace

const ThingMakers& equipment() {
  // A static local: filled at the first call and shared by later ones, so callers may keep the
  // reference.
  static const ThingMakers all = {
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
         // The band must stay just outside the shell. At y 0.34 the shell has a radius of about
         // 0.77 and the band 0.775, at 0.44 about 0.75 against 0.765; a smaller band would vanish
         // into the helmet.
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
         // Same foot and same tilted axis as the cap, but 0.02 wider, so the band hugs it all
         // round. Tilt both or neither.
         t.model.lathe({0, 0.2f, 0}, {0, 1, 0.12f}, {{0.62f, 0.02f}, {0.62f, 0.26f}}, 32);
         t.model.use(paint({24, 22, 20}, 0.95f));
         // A flattened ball serves as the peak: its front reaches z 0.86, while its rear part is
         // hidden inside the cap.
         t.model.ball({0, 0.17f, 0.5f}, {0.5f, 0.07f, 0.36f}, 20);
         t.model.use(kGoldMetal);
         ridgedStar(t.model, {0, 0.4f, 0.65f}, 0.19f, 0.08f);
       }},
      {"oil",
       [](Thing& t, Colour) {
         t.model.use(kRedPaint);
         // The profile swells by 0.04 at two heights for the hoops. At the top it rises to 1.46
         // and drops to 1.4 again, which leaves a raised edge round a sunken lid.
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
         // Starts at 1.38, a little below the lid at 1.4, so that no gap shows under the cap.
         t.model.lathe({0.2f, 1.38f, 0.12f}, {0, 1, 0}, {{0.1f, 0}, {0.1f, 0.1f}, {0, 0.1f}}, 12);
         t.model.use(kDark);
         // A flat mark on the wall: the drum's radius is 0.52 and the ball reaches z 0.56, so 0.04
         // of it stands out.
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
      {"truck",
       [](Thing& t, Colour) {
         addTruck(t.model, {}, -90, {104, 108, 66});
       }},
      {"tank", [](Thing& t, Colour) { addTankVehicle(t.model, "heavy", {}, -118); }},
      {"radio",
       [](Thing& t, Colour) {
         Model& m = t.model;
         m.use(kOlive);
         // box takes its middle and its full size, so this one stands on y 0 and has its front at
         // z 0.35. Panel, dial and knobs are placed on that plane.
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
      {"camp",
       [](Thing& t, Colour) {
         addTent(t.model, {-1.2f, 0, 0.4f}, 3.6f, 30);
         addTent(t.model, {1.6f, 0, -0.8f}, 3, 60);
         addFlag(t.model, {0.6f, 0, 1.6f}, 3.6f, kRed);
         addCrates(t.model, {1.2f, 0, 1.4f}, 2);
         addSandbags(t.model, {-2.4f, 0, 2.6f}, {2.6f, 0, 3.4f}, 2);
       }},
      {"binoculars",
       [](Thing& t, Colour) {
         for (const float s : {-1.f, 1.f}) {
           t.model.use(kSteel);
           // The tubes spread slightly towards the front. With the axis (s * 0.06, 0, 1) the
           // middle moves from x 0.32 at z -0.6 to about 0.39 at z 0.62, which is where the glass
           // below sits.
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
         t.model.use(kOlive);
         t.model.box({0, 0.32f, -0.15f}, {0.4f, 0.12f, 0.5f});
       }},
      {"hammer",
       [](Thing& t, Colour) {  // takes things to pieces
         t.isFlat = true;
         t.model.use(kSteel);
         gearWheel(t.model, {0.25f, 0.5f, -0.15f}, 0.5f, 0.16f);
         t.model.use(kWood);
         t.model.tube({0.5f, 0.02f, 0.1f}, {-0.3f, 1.05f, 0.1f}, 0.07f, 10);
         t.model.use(kIron);
         // The head is built round the origin in a model of its own, because box knows no
         // rotation. It can be turned there without turning the wheel and the handle too.
         Model head;
         head.use(kIron);
         head.box({}, {0.85f, 0.32f, 0.32f});
         head.use(kBrassMetal);
         for (const float x : {-0.44f, 0.44f}) head.box({x, 0, 0}, {0.1f, 0.38f, 0.38f});
         for (Triangle& tri : head.triangles)
           for (int i = 0; i < 3; ++i) {
             // A turn by about 38 degrees, with 0.79 and 0.61 as cosine and sine. It takes the y
             // axis to (-0.61, 0.79), the direction of the handle, so the head sits square on it.
             // Normals are turned like the corners, or the light would fall as if the head were
             // still upright.
             const auto turn = [](Vector v) {
               return Vector{v.x * 0.79f - v.y * 0.61f, v.x * 0.61f + v.y * 0.79f, v.z};
             };
             tri.corner[i] = turn(tri.corner[i]);
             tri.normal[i] = turn(tri.normal[i]);
           }
         // Joined just past the upper end of the handle (-0.3, 1.05) and at its depth of 0.1, so
         // that the handle ends inside the head.
         t.model.join(head, {-0.34f, 1.1f, 0.1f});
       }},
      {"wrench",
       [](Thing& t, Colour) {
         t.model.use(kSteel);
         t.model.box({0, 0.06f, 0}, {1.3f, 0.1f, 0.17f});
         for (const float s : {-1.f, 1.f}) {
           // The jaws are 0.13 wide with their middles at z 0.15 and -0.15, which leaves an
           // opening of 0.17 between them, as wide as the handle.
           t.model.box({0.72f, 0.06f, s * 0.15f}, {0.3f, 0.12f, 0.13f});
           t.model.lathe({-0.68f, 0.01f, 0}, {0, 1, 0}, {{0.2f, 0}, {0.2f, 0.12f}, {0.1f, 0.12f}},
                         18);
         }
       }},
      {"formation",
       [](Thing& t, Colour) {
         t.model.use(
             pattern(Pattern::Ground, {206, 190, 138}, {150, 160, 100}, {196, 164, 108}, 0.5f));
         t.model.box({0, 0.03f, 0}, {1.9f, 0.06f, 1.5f});
         // i % 3 is the column and i / 3 the row: three figures stand behind and two in front, at
         // x -0.6 and 0. The flag takes the free sixth place. Figure 0 alone is red.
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
      {"loudspeaker",
       [](Thing& t, Colour) {
         t.model.use(kRedPaint);
         t.model.lathe({-0.6f, 0.5f, 0}, {1, 0.25f, 0.3f},
                       {{0.16f, 0}, {0.18f, 0.3f}, {0.26f, 0.7f}, {0.46f, 1.1f}, {0.7f, 1.35f}},
                       30);
         t.model.use(kGoldMetal);
         // Shares foot and axis with the horn. The profile wraps round the horn's mouth at 1.35
         // and then runs back inside to the axis at 0.8, which gives the open horn a golden
         // lining.
         t.model.lathe({-0.6f, 0.5f, 0}, {1, 0.25f, 0.3f},
                       {{0.69f, 1.33f}, {0.76f, 1.36f}, {0.7f, 1.42f}, {0.3f, 0.9f}, {0, 0.8f}},
                       30);
         t.model.use(kIron);
         t.model.tube({-0.35f, 0.5f, 0.1f}, {-0.4f, 0, 0.1f}, 0.08f, 10);
       }},
      {"pot", [](Thing& t, Colour) { pot(t.model, false); }},
      {"pot_open", [](Thing& t, Colour) { pot(t.model, true); }},
      {"chicken",
       [](Thing& t, Colour) {
         t.model.use(kSilverMetal);
         // The edge rises to 0.18 and the profile returns to 0.1 at the middle, so the plate is a
         // shallow dish with a closed bottom.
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
         // Nine leaves at steps of 0.7 make 6.3, almost exactly a full turn, so the ring closes
         // evenly. Another number of leaves needs another step.
         for (int i = 0; i < 9; ++i)
           t.model.ball({std::cos(i * 0.7f) * 0.74f, 0.18f, std::sin(i * 0.7f) * 0.74f},
                        {0.16f, 0.06f, 0.13f}, 8);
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
         // The bulb reaches down to 0.85, below the shade's edge at 0.95, and so can be seen from
         // the side.
         t.model.ball({0, 0.97f, 0}, {0.22f, 0.12f, 0.22f}, 12);
       }},
      {"flask",
       [](Thing& t, Colour) {  // of the laboratory
         t.model.use(paint({96, 196, 150}, 1));
         // The profile ends at the lip with a radius of 0.16 instead of going back to the axis, so
         // the neck stays open.
         t.model.lathe(
             {}, {0, 1, 0},
             {{0, 0}, {0.45f, 0}, {0.46f, 0.08f}, {0.12f, 0.8f}, {0.12f, 1.15f}, {0.16f, 1.17f}},
             24);
       }},
  };
  return all;
}
