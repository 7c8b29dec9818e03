#include "view/battle/SkillEffects.h"

#include <array>

namespace {

constexpr Color kGreen{120, 255, 120}, kGold{255, 210, 80}, kViolet{190, 90, 255},
    kBlue{130, 200, 255}, kSteel{210, 216, 224}, kFire{255, 140, 50}, kWhite{255, 250, 230};

struct Manner {
  Flight flight;
  bool isFromAbove = false, isAimed = false;
};

// By SkillTarget. Each shell lands before the next tank fires: it may be the one that is struck.
constexpr Manner kAimed{.flight = {.height = 0, .speed = 2, .trail = 2}, .isAimed = true};
constexpr std::array<Manner, 9> kManners{{
    {},
    {.flight = {.height = 16, .trail = 1.4f}},                  // Opposite: straight at it
    {.flight = {.height = 130, .speed = 0.9f, .trail = 0.6f}},  // Rear: over the front line
    kAimed,                                                     // Weakest
    kAimed,                                                     // Strongest
    // Column: through both
    {.flight = {.height = 0, .speed = 1.8f, .trail = 3.4f, .pause = 0.1f}},
    // Line: a barrage that walks along it
    {.flight = {.height = 0, .speed = 1.6f, .pause = 0.08f}, .isFromAbove = true},
    {.flight = {.height = 110, .trail = 1.4f, .pause = 0.08f}},  // Two: in two arcs
    // All: it rains shells
    {.flight = {.height = 0, .speed = 1.6f, .pause = 0.045f}, .isFromAbove = true},
}};

struct Landing {
  Color light;
  SprayLook spray;
};

// By SkillEffect. What helps the shooter's own side shows there; the enemy burns.
constexpr Landing kBurning{
    kFire, {.picture = SprayLook::flame, .apart = 0.3f, .spread = 180, .reach = 60, .first = 0.8f}};
constexpr std::array<Landing, 8> kLandings{{
    kBurning,
    {kSteel,  // BreakArmour: plates fly off
     {.count = 14, .spread = 200, .reach = 130, .rise = -150, .color = kSteel, .isStreak = true}},
    {kViolet,  // Frighten
     {.picture = SprayLook::smoke, .apart = 0.1f, .first = 0.5f, .last = 1.1f, .color = kViolet}},
    kBurning,  // Repair
    kBurning,  // RepairAll
    kBurning,  // Inspire
    {kWhite,   // Pierce: a jet out of its other side
     {.count = 18,
      .angle = 16,
      .spread = 36,
      .reach = 230,
      .first = 0.8f,
      .color = kWhite,
      .isStreak = true}},
    {kBlue,  // Disable: the current fails
     {.count = 16, .apart = 0.2f, .first = 0.6f, .last = 0.5f, .color = kBlue, .isStreak = true}},
}};

void rising(Node& field, Ticker& time, Vec2 at, Color color, float rise) {
  shockRing(field, time, at - Vec2{0, 30}, 1.3f, color);
  spray(field, time, at, 1,
        {.apart = 0.25f, .reach = 60, .rise = rise, .first = 0.24f, .color = color});
}

}  // namespace

void shootAs(SkillTarget aim, bool strongly, Node& field, Ticker& time, Vec2 from, Vec2 to,
             int number, std::function<void()> then) {
  const Manner& manner = kManners.at(size_t(aim));
  Flight flight = manner.flight;
  flight.pause *= float(number);
  if (strongly) flight.scale *= 1.6f;
  if (manner.isAimed) takeAim(field, time, to);
  if (manner.isFromAbove) from = to + Vec2{from.x < to.x ? -170.f : 170.f, 430};
  shoot(field, time, from, to, flight, std::move(then));
}

void landAs(SkillEffect effect, Node& field, Ticker& time, Vec2 at, bool toTheRight, float scale) {
  Landing landing = kLandings.at(size_t(effect));
  if (!toTheRight) landing.spray.angle = 180 - landing.spray.angle;
  light(field, time, at, 2 * scale, landing.light);
  shockRing(field, time, at - Vec2{0, 30 * scale}, 2 * scale, landing.light);
  spray(field, time, at, scale, landing.spray);
}

void showRepair(Node& field, Ticker& time, Vec2 at) {
  rising(field, time, at, kGreen, 80);
}

void showMorale(Node& field, Ticker& time, Vec2 at, bool rises) {
  rising(field, time, at, rises ? kGold : kViolet, rises ? 80.f : -50.f);
}

void showDisabled(Node& field, Ticker& time, Vec2 at) {
  spray(field, time, at, 1, kLandings[size_t(SkillEffect::Disable)].spray);
}
