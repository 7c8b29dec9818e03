// The main city: a garrison town at dusk, seen from above. Places are given as on the picture of
// 1400x900, from its lower left corner.
#include <cmath>

#include "model/Houses.h"
#include "model/Mines.h"
#include "model/Props.h"
#include "model/Scene.h"
#include "model/Vehicles.h"

namespace {

constexpr float kWidth = 1400, kHeight = 900, kPixels = 10;  // for a metre
constexpr float kTurn = 42, kTilt = 40;

// The point of the ground that a point of the picture shows.
Vector ground(float x, float y, float height = 0) {
  const float turn = kTurn * 0.0174533f, tilt = kTilt * 0.0174533f;
  const Vector right{std::sin(turn), 0, -std::cos(turn)}, away{-std::cos(turn), 0, -std::sin(turn)};
  return right * ((x - kWidth / 2) / kPixels) +
         away * ((y - kHeight / 2) / kPixels / std::sin(tilt)) + Vector{0, height, 0};
}

class Town {
 public:
  Town(const std::string& only, bool hasYards) : only_(only), hasYards_(hasYards) {}

  Scene build() {
    if (only_.empty()) {
      addGround();
      addRoads();
      addNature();
      addStreetLife();
    }
    if (isWanted("command")) addCommand();
    if (isWanted("recruitment")) addRecruitment();
    if (isWanted("factory")) addFactory();
    if (isWanted("mine")) addMine();
    if (isWanted("technology")) addTechnology();
    if (isWanted("training")) addTraining();
    scene_.camera = {{0, 0, 0}, kTurn, kTilt, 0, kWidth / kPixels};
    Setting& s = scene_.setting;
    s.sun = {1.3f, 0.9f, 0.58f};
    s.sunFrom = {-0.85f, 0.72f, 0.35f};
    s.skyLight = {0.3f, 0.38f, 0.58f};
    s.groundLight = {0.2f, 0.17f, 0.16f};
    s.exposure = 1.05f;
    return std::move(scene_);
  }

 private:
  bool isWanted(const std::string& name) const { return only_.empty() || only_ == name; }

  void shine(Vector where, float reach, Colour colour = {255, 178, 92}, float strength = 2.2f) {
    scene_.setting.lamps.push_back({where, light(colour) * strength, reach});
  }

  void addGround() {
    Material grass = pattern(Pattern::Ground, {82, 94, 52}, {116, 106, 70}, {66, 80, 46}, 11);
    grass.wear = 0;
    m.use(grass);
    m.field(-130, 130, -130, 130, 90, [](float x, float z) {
      return clouds({x * 0.05f, 0, z * 0.05f}, 3) * 0.8f - 0.75f;
    });
  }

  // A way between points of the picture.
  void road(const std::vector<Vector>& points, float width, const Material& material,
            float height) {
    m.use(material);
    for (size_t i = 0; i + 1 < points.size(); ++i) {
      const Vector a = ground(points[i].x, points[i].y, height),
                   b = ground(points[i + 1].x, points[i + 1].y, height);
      const Vector side = unit(cross(b - a, {0, 1, 0})) * (width / 2);
      m.quad(a - side, a + side, b + side, b - side);
      m.lathe(b, {0, 1, 0}, {{width / 2, 0}, {0, 0.001f}}, 20);
      if (i == 0) m.lathe(a, {0, 1, 0}, {{width / 2, 0}, {0, 0.001f}}, 20);
    }
  }

  void addRoads() {
    const std::vector<std::vector<Vector>> ways = {
        {{-60, 300, 0},
         {250, 395, 0},
         {560, 500, 0},
         {700, 520, 0},
         {860, 590, 0},
         {1010, 660, 0},
         {1460, 790, 0}},
        {{700, 520, 0}, {840, 440, 0}, {960, 330, 0}, {1180, 170, 0}, {1440, 40, 0}},
        {{560, 500, 0}, {590, 590, 0}, {600, 700, 0}, {590, 940, 0}},
        {{840, 440, 0}, {980, 480, 0}},
        {{960, 330, 0}, {790, 230, 0}, {640, 110, 0}, {560, -40, 0}},
        {{250, 395, 0}, {180, 250, 0}, {60, 120, 0}, {-40, 60, 0}},
    };
    Material verge = pattern(Pattern::Ground, {128, 110, 78}, {108, 94, 66}, {140, 120, 88}, 6);
    Material paved = pattern(Pattern::Paving, {118, 114, 108}, {96, 95, 94}, {122, 112, 96}, 1.2f);
    verge.wear = paved.wear = 0;
    for (const auto& way : ways) road(way, 9, verge, 0.05f);
    for (const auto& way : ways) road(way, 6, paved, 0.1f);
    m.use(verge);  // the square
    m.lathe(ground(690, 515, 0.07f), {0, 1, 0}, {{12.5f, 0}, {0, 0.001f}}, 40);
    m.use(paved);
    m.lathe(ground(690, 515, 0.12f), {0, 1, 0}, {{11, 0}, {0, 0.001f}}, 40);
  }

  void addNature() {
    // Woods along the edges; open ground round the buildings.
    for (int i = 0; i < 620; ++i) {
      const float x = random(i, 1) * 1520 - 60, y = random(i, 2) * 1020 - 60;
      const float edge = std::fmin(std::fmin(x, 1400 - x), std::fmin(y, 900 - y));
      bool isFree = edge < 250 * clouds({x * 0.006f, y * 0.006f, 0}, 2);
      const float margins[][4] = {{290, 600, 590, 850}, {540, 560, 960, 810},
                                  {390, 90, 870, 500},  {920, 620, 1300, 880},
                                  {40, 380, 530, 670},  {860, 340, 1400, 710}};
      for (const auto& [x0, y0, x1, y1] : margins)
        isFree = isFree && !(x > x0 && x < x1 && y > y0 && y < y1);
      if (!isFree || isNearRoad(x, y)) continue;
      const Vector p = ground(x, y, -0.4f);
      if (random(i, 4) < 0.6f)
        addFir(m, p, 6 + 4 * random(i, 3), i);
      else
        addTree(m, p, 5.5f + 3 * random(i, 3), i);
    }
    for (int i = 0; i < 160; ++i) {
      const float x = random(i, 11) * 1400, y = random(i, 12) * 900;
      if (!isNearRoad(x, y)) addBush(m, ground(x, y, -0.3f), 0.9f + random(i, 13), i);
    }
  }

  static bool isNearRoad(float x, float y) {
    const auto away = [&](float ax, float ay, float bx, float by) {
      const float dx = bx - ax, dy = by - ay,
                  t = std::fmin(
                      1.f, std::fmax(0.f, ((x - ax) * dx + (y - ay) * dy) / (dx * dx + dy * dy)));
      return std::hypot(x - ax - dx * t, (y - ay - dy * t) * 1.5f);
    };
    return std::fmin(std::fmin(std::fmin(away(-60, 300, 560, 500), away(560, 500, 1460, 790)),
                               std::fmin(away(700, 520, 960, 330), away(960, 330, 1440, 40))),
                     std::fmin(std::fmin(away(580, 500, 595, 940), away(250, 395, -40, 60)),
                               std::fmin(away(960, 330, 640, 110), away(640, 110, 560, -40)))) < 64;
  }

  void addStreetLife() {
    for (const auto& [x, y] : {std::pair{600.f, 560.f},
                               {760.f, 560.f},
                               {790.f, 470.f},
                               {560.f, 455.f},
                               {420.f, 410.f},
                               {930.f, 585.f},
                               {900.f, 330.f},
                               {1060.f, 225.f},
                               {630.f, 760.f},
                               {250.f, 340.f}}) {
      const Vector p = ground(x, y);
      addLampPost(m, p, 4.6f);
      shine(p + Vector{0.9f, 4, 0}, 15);
    }
    for (int i = 0; i < 3; ++i)
      addTankVehicle(m, "heavy", ground(770 + i * 52.f, 500 - i * 33.f, 0.12f), 48);
    addTruck(m, ground(1075, 250, 0.1f), 52, {88, 92, 58});
    addTruck(m, ground(1130, 205, 0.1f), 52, {88, 92, 58});
    addTruck(m, ground(140, 370, 0.1f), 172, {96, 88, 60});
    // A column in the middle of the square, with a star of brass.
    const Vector middle = ground(690, 515, 0.1f);
    m.use(paint({170, 160, 140}, 0.2f));
    m.lathe(middle, {0, 1, 0},
            {{3.2f, 0},
             {3.2f, 0.5f},
             {2.4f, 0.5f},
             {2.4f, 1},
             {1.1f, 1.1f},
             {0.8f, 5.5f},
             {1.1f, 5.7f},
             {1.1f, 6.1f},
             {0, 6.1f}},
            20);
    m.use(metal({226, 178, 86}, 0.8f));
    std::vector<Vector> star;
    for (int i = 0; i < 10; ++i) {
      const float a = i * 0.6283f + 1.5708f, r = i % 2 ? 0.6f : 1.5f;
      star.push_back({std::cos(a) * r, std::sin(a) * r, 0});
    }
    Model own;
    own.use(metal({226, 178, 86}, 0.8f));
    own.prism(star, 0, 0.5f, 0.15f);
    m.join(own, middle + Vector{0, 7.5f, 0}, 48);
    // Dwellings of the town.
    const float homes[][2] = {{90, 800},   {190, 760}, {130, 690},  {250, 840},
                              {700, 860},  {840, 850}, {60, 230},   {210, 130},
                              {330, 70},   {880, 90},  {1010, 60},  {1250, 250},
                              {1330, 190}, {320, 250}, {1340, 330}, {760, 60}};
    int seed = 3;
    for (const auto& [x, y] : homes) {
      HouseStyle style;
      const Colour walls[] = {{182, 162, 128}, {150, 134, 112}, {168, 128, 98}},
                   roofs[] = {{126, 62, 44}, {84, 80, 78}, {106, 76, 52}};
      style.wall = walls[seed % 3];
      style.roof = roofs[(seed / 2) % 3];
      addHouse(m, ground(x, y, -0.2f), {6 + 3 * random(seed), 4.2f + 2.2f * random(seed, 2), 5},
               seed % 2 ? 0 : 90, style, seed);
      shine(ground(x, y, 2) + Vector{3, 0, 3}, 9, {255, 176, 90}, 1.1f);
      ++seed;
    }
  }

  // A yard under a building.
  void yard(float x, float y, float sizeX, float sizeZ, Colour colour) {
    if (!hasYards_) return;
    Material floor = pattern(Pattern::Ground, colour, shade(colour, -0.15), shade(colour, 0.1), 5);
    floor.wear = 0.3f;
    m.use(floor);
    const Vector p = ground(x, y);
    m.box({p.x, 0, p.z}, {sizeX, 0.3f, sizeZ});
  }

  void addCommand() {
    yard(445, 690, 22, 17, {134, 124, 104});
    const Vector p = ground(445, 700);
    HouseStyle stone;
    stone.wall = {196, 184, 154}, stone.roof = {92, 96, 92}, stone.isFlat = true;
    addHouse(m, p, {9, 8, 17}, 0, stone, 5);
    addHouse(m, p + Vector{-0.5f, 0, 0}, {7, 12, 7}, 0, stone, 6);
    m.use(paint({208, 196, 166}, 0.15f));  // porch
    for (int i = 0; i < 6; ++i)
      m.lathe(p + Vector{6.2f, 0, -4.5f + 1.8f * i}, {0, 1, 0},
              {{0.5f, 0}, {0.4f, 0.4f}, {0.36f, 5.2f}, {0.5f, 5.6f}}, 12);
    m.box(p + Vector{5.4f, 5.9f, 0}, {2.6f, 0.7f, 11});
    m.box(p + Vector{6.6f, 0.3f, 0}, {3, 0.6f, 12});
    m.use(metal({226, 178, 86}, 0.8f));
    m.ball(p + Vector{3.2f, 10, 0}, {0.3f, 1.2f, 1.2f}, 16);
    addFlag(m, p + Vector{-0.5f, 12, 0}, 6.5f, {178, 40, 30});
    for (const float z : {-7.5f, 7.5f}) {
      addFlag(m, p + Vector{9, 0, z}, 5.5f, {178, 40, 30});
      shine(p + Vector{8, 3, z}, 12);
    }
    shine(p + Vector{8, 3, 0}, 13, {255, 190, 104}, 3);
  }

  void addRecruitment() {
    yard(767, 655, 30, 16, {128, 112, 84});
    const Vector p = ground(767, 672);
    HouseStyle barracks;
    barracks.wall = {162, 120, 84}, barracks.roof = {86, 92, 70};
    addHouse(m, p + Vector{-4, 0, -7}, {8, 5.5f, 20}, 90, barracks, 12);
    addHouse(m, p + Vector{-6, 0, 9}, {9, 7.5f, 9}, 0, barracks, 13);
    m.use(paint({150, 44, 32}, 0.25f));  // its sign
    m.box(p + Vector{-1.2f, 8.8f, 9}, {0.4f, 1.9f, 8.4f});
    m.use(lamp({255, 214, 120}, 2));
    for (int i = 0; i < 4; ++i) m.box(p + Vector{-0.9f, 8.8f, 6.2f + i * 1.9f}, {0.2f, 1, 1.1f});
    addTent(m, p + Vector{7, 0, -9}, 5, 90);
    addTent(m, p + Vector{7, 0, -4}, 5, 90);
    addCrates(m, p + Vector{5, 0.1f, 2}, 4);
    addCrates(m, p + Vector{7, 0.1f, 5}, 9);
    addFlag(m, p + Vector{4, 0, 12}, 8, {196, 152, 62});
    shine(p + Vector{3, 4, 8}, 14, {255, 186, 96}, 3);
    shine(p + Vector{4, 3, -6}, 13);
  }

  // A hangar with gutters, which hide where its roof meets the walls.
  void addHall(Vector foot, Vector size, Colour colour) {
    addHangar(m, foot, size, 0, colour);
    m.use(paint(shade(colour, -0.45), 0.2f));
    for (const float side : {-1.f, 1.f})
      m.box(foot + Vector{0, size.y * 0.35f, side * (size.z / 2 + 0.1f)},
            {size.x + 0.3f, 0.4f, 0.4f});
  }

  void addFactory() {
    yard(628, 262, 40, 36, {118, 112, 100});
    const Vector p = ground(622, 290);
    addHall(p + Vector{-3, 0, -10.5f}, {26, 11, 15}, {112, 120, 96});
    addHall(p + Vector{-3, 0, 6.5f}, {26, 12, 17}, {122, 110, 86});
    HouseStyle office;
    office.wall = {146, 96, 72}, office.roof = {80, 80, 78}, office.isFlat = true;
    addHouse(m, p + Vector{-17, 0, 14}, {6, 9, 9}, 0, office, 21);
    addChimney(m, p + Vector{-18, 0, -4}, 21, 1.3f);
    addChimney(m, p + Vector{-18, 0, 2}, 18, 1.2f);
    addTank(m, p + Vector{-14, 0, -21}, {5, 5, 5});
    addTank(m, p + Vector{-8, 0, -21}, {5, 5, 5});
    addCrane(m, p + Vector{15, 0, -17}, 13, 205);
    addCrates(m, p + Vector{14, 0.1f, -8}, 2);
    addCrates(m, p + Vector{17, 0.1f, 14}, 3);
    addDrums(m, p + Vector{13, 0.1f, 15}, 8, 3);
    addTankVehicle(m, "ours", p + Vector{14.5f, 0.15f, 6.5f}, 0);
    addTankVehicle(m, "ours", p + Vector{21, 0.15f, 6.5f}, 4);
    addTruck(m, p + Vector{16, 0.2f, -2}, 15, {92, 96, 60});
    shine(p + Vector{13, 4, -10}, 18, {255, 160, 70}, 4);
    shine(p + Vector{13, 4, 7}, 19, {255, 160, 70}, 4);
  }

  void addMine() {
    const Vector p = ground(1103, 760);
    Model works;
    addGallery(works, {}, {216, 160, 80});
    m.join(works, p - Vector{3, 0, 0}, 90, 1.4f);
    HouseStyle hut;
    hut.wall = {134, 106, 74}, hut.roof = {92, 72, 56};
    addHouse(m, p + Vector{-3, 0, 13.5f}, {4.5f, 3.6f, 5}, 0, hut, 31);
    addTruck(m, p + Vector{2.5f, 0, -14}, -70, {104, 108, 66});
    addCrates(m, p + Vector{-3, 0, -15}, 5);
    shine(p + Vector{-3, 4, 3.5f}, 12, {255, 176, 84}, 3.4f);
    shine(p + Vector{5, 4, 5}, 12);
  }

  void addTechnology() {
    yard(289, 500, 36, 25, {122, 126, 118});
    const Vector p = ground(289, 520);
    HouseStyle laboratory;
    laboratory.wall = {158, 166, 156}, laboratory.roof = {88, 98, 100}, laboratory.isFlat = true;
    addHouse(m, p + Vector{-4, 0, -8}, {11, 7.5f, 16}, 0, laboratory, 41);
    addHouse(m, p + Vector{-6, 0, 9}, {9, 5.5f, 12}, 0, laboratory, 42);
    m.use(metal({150, 164, 164}, 0.6f));  // observatory
    m.lathe(p + Vector{-4, 7.5f, -10}, {0, 1, 0},
            {{4, 0}, {4, 1.4f}, {3.7f, 2.9f}, {2.8f, 4.2f}, {1.5f, 5}, {0, 5.3f}}, 24);
    m.use(lamp({150, 220, 255}, 1.5f));
    m.box(p + Vector{-0.8f, 10.4f, -10}, {1, 3, 0.7f});
    m.use(metal({170, 172, 166}, 0.5f));  // listening dish
    m.lathe(p + Vector{-6, 5.5f, 9}, {0, 1, 0}, {{0.9f, 0}, {0.5f, 4}}, 10);
    m.lathe(p + Vector{-5.4f, 10, 9}, {0.75f, 0.6f, 0.3f},
            {{0.3f, 0}, {1.9f, 0.4f}, {3.2f, 1.4f}, {3, 1.4f}, {1.7f, 0.55f}, {0, 0.2f}}, 24);
    m.tube(p + Vector{-5.4f, 10, 9}, p + Vector{-3, 12, 10}, 0.09f, 5);
    m.use(metal({140, 144, 140}, 0.5f));  // mast
    for (int i = 0; i < 6; ++i)
      m.tube(p + Vector{7, i * 2.2f, -9}, p + Vector{7, i * 2.2f + 2.2f, -9}, 0.28f - i * 0.035f,
             6);
    m.use(lamp({255, 80, 50}, 6));
    m.ball(p + Vector{7, 13.4f, -9}, {0.3f, 0.3f, 0.3f}, 8);
    addTank(m, p + Vector{6, 0, 9}, {3.6f, 4.6f, 3.6f});
    addTank(m, p + Vector{6, 0, 13}, {3.6f, 4.6f, 3.6f});
    addCrates(m, p + Vector{7, 0.1f, 0}, 7);
    shine(p + Vector{5, 4, -5}, 15, {170, 214, 255}, 2.4f);
    shine(p + Vector{3, 4, 9}, 14, {255, 190, 110}, 2.2f);
  }

  void addTraining() {
    yard(1125, 510, 36, 33, {158, 132, 92});
    const Vector p = ground(1125, 510);
    addHall(p + Vector{-11, 0, 5}, {13, 7.5f, 13}, {118, 116, 86});
    addWatchtower(m, p + Vector{16.2f, 0, -14.5f}, 12, 0);  // where it hides no road
    addSandbags(m, p + Vector{14, 0, -11}, p + Vector{14, 0, -4}, 3);
    addSandbags(m, p + Vector{14, 0, 2}, p + Vector{14, 0, 12}, 3);
    addSandbags(m, p + Vector{-4, 0, -15}, p + Vector{8, 0, -15}, 3);
    for (int i = 0; i < 5; ++i) addHedgehog(m, p + Vector{6, 0, -10 + i * 4.4f}, 2, i * 37.f);
    for (int i = 0; i < 3; ++i) {  // targets
      const Vector q = p + Vector{2.5f + i * 3.5f, 0, -12.5f};
      m.use(paint({120, 88, 54}));
      m.box(q + Vector{0, 1, 0}, {0.2f, 2, 0.2f});
      for (int ringIndex = 0; ringIndex < 4; ++ringIndex) {
        m.use(paint(ringIndex % 2 ? Colour{186, 48, 34} : Colour{232, 222, 196}, 0.1f));
        m.lathe(q + Vector{0, 2.4f, 0.15f + ringIndex * 0.04f}, {0, 0, 1},
                {{1.3f - ringIndex * 0.34f, 0}, {0, 0.01f}}, 20);
      }
    }
    addTankVehicle(m, "ours", p + Vector{1, 0.12f, 6}, -12);
    addTankVehicle(m, "heavy", p + Vector{2, 0.12f, 12.5f}, 8);
    addTankVehicle(m, "gun", p + Vector{9, 0.12f, -7}, 40);
    addFence(m, p + Vector{18, 0, -16}, p + Vector{18, 0, 16});
    addFence(m, p + Vector{-18, 0, 16}, p + Vector{18, 0, 16});
    addFlag(m, p + Vector{16, 0, 14}, 7, {178, 40, 30});
    shine(p + Vector{-3, 4, 6}, 15, {255, 170, 80}, 3.6f);
    shine(p + Vector{8, 5, 0}, 17, {255, 200, 130}, 1.8f);
    shine(p + Vector{-12, 8, -10}, 14);
  }

  std::string only_;
  bool hasYards_;
  Scene scene_;
  Model& m = scene_.model;
};

// The whole town, a part of it, or of one building the roofs or the lamps: town WHAT NAME X Y SPAN
Scene buildTown(const Words& words) {
  const std::string& what = words.at(0);
  const bool isWhole = what == "all" || what == "part";
  Scene scene = Town(isWhole ? "" : words.at(1), what != "roof").build();
  if (what == "all") return scene;
  scene.camera.target = ground(std::stof(words.at(2)), std::stof(words.at(3)));
  scene.camera.span = std::stof(words.at(4)) / kPixels;
  if (what == "lamps") {
    scene.setting.sun = scene.setting.skyLight = scene.setting.groundLight = {};
    scene.setting.isLightOnly = true;
    scene.setting.exposure = 0.8f;
  }
  return scene;
}
const SceneKind townScene("town", buildTown);

// The town, or of one building what its middle on the picture shows: town roof factory 626 375
std::string drawTown(const Picture& p) {
  const double w = p.width, h = p.height;
  const std::string dusk =
      svg("<rect width='$' height='$' fill='url(#vignette)' opacity='.7'/>", kWidth, kHeight);
  if (p.argument(0) == "all") return modelled("town all", {0, 0, w, h}) + dusk;
  const auto view = [&](const std::string& what) {
    return modelled(svg("town $ $ $ $ $", what, p.argument(1), p.argument(2), p.argument(3), w),
                    {0, 0, w, h});
  };
  if (p.argument(0) == "roof") {  // cut out of the town, so that no seam shows where it ends
    const double left = std::stod(p.argument(2)) - w / 2,
                 top = kHeight - std::stod(p.argument(3)) - h / 2;
    return svg("<mask id='inside'><rect x='16' y='16' width='$' height='$' fill='#fff' "
               "filter='url(#soft)'/></mask><mask id='roof' style='mask-type:alpha'>",
               w - 32, h - 32) +
           view("roof") + "</mask><g mask='url(#inside)'><g mask='url(#roof)'>" + view("part") +
           svg("<g transform='translate($ $)'>", -left, -top) + dusk + "</g></g></g>";
  }
  return svg("<radialGradient id='fade'><stop offset='.68' stop-color='#fff'/><stop offset='1' "
             "stop-color='#000'/></radialGradient>"
             "<mask id='edge'><rect width='$' height='$' fill='url(#fade)'/></mask><g "
             "mask='url(#edge)'>",
             w, h) +
         view(p.argument(0)) + "</g>";
}
const Family town("town", drawTown);

}  // namespace
