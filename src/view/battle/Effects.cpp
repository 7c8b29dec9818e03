#include "view/battle/Effects.h"

#include <algorithm>
#include <cmath>

#include "engine/Sprite.h"
#include "engine/Text.h"

namespace {

// Animates a node and takes it away afterwards.
void pass(Node& node, Ticker& time, float seconds, std::function<void(float)> show,
          std::function<void()> then = {}) {
  node.keep(time.animate(seconds, std::move(show), [&node, then = std::move(then)] {
    node.remove();
    if (then) then();
  }));
}

uint8_t fading(float t, float from = 0.6f) {
  return uint8_t(255 * std::clamp((1 - t) / (1 - from), 0.f, 1.f));
}

constexpr float kFlat = 0.45f;  // how the ground's circles look from the side

// Floating words
constexpr const char* kWords = "floating";
constexpr float kLine = 28;
constexpr float kWordsWidth = 180;  // tanks stand side by side
constexpr uint8_t kRead = 100;      // opacity once others follow

constexpr SprayLook kSparks{.count = 12,
                            .spread = 230,
                            .reach = 120,
                            .rise = -70,
                            .color = {255, 214, 130},
                            .isStreak = true};
constexpr SprayLook kBlastSmoke{.picture = SprayLook::smoke,
                                .count = 4,
                                .apart = 0.1f,
                                .spread = 120,
                                .reach = 40,
                                .rise = 40,
                                .first = 0.5f,
                                .last = 1.2f};
constexpr SprayLook kEarth{.picture = SprayLook::smoke,
                           .count = 6,
                           .seconds = 0.8f,
                           .spread = 50,
                           .reach = 70,
                           .rise = -16,
                           .first = 0.25f,
                           .last = 0.7f,
                           .color = {150, 118, 82, 230}};
constexpr SprayLook kClods{.count = 9,
                           .seconds = 0.7f,
                           .spread = 100,
                           .reach = 120,
                           .rise = -130,
                           .first = 0.22f,
                           .last = 0.14f,
                           .color = {58, 44, 32}};
constexpr SprayLook kDust{.picture = SprayLook::light,
                          .count = 7,
                          .seconds = 0.8f,
                          .apart = 0.6f,
                          .spread = 80,
                          .reach = 40,
                          .rise = 14,
                          .first = 0.25f,
                          .last = 0.8f,
                          .color = {186, 170, 140, 110}};
constexpr SprayLook kWreckSmoke{.picture = SprayLook::smoke,
                                .count = 7,
                                .seconds = 2.4f,
                                .apart = 2.4f,
                                .spread = 30,
                                .reach = 36,
                                .rise = 90,
                                .first = 0.3f,
                                .last = 1,
                                .color = {255, 255, 255, 170}};
constexpr SprayLook kWreckFire{.picture = SprayLook::flame,
                               .count = 6,
                               .seconds = 0.7f,
                               .apart = 0.7f,
                               .spread = 160,
                               .reach = 26,
                               .rise = 26,
                               .first = 0.75f,
                               .last = 0.35f};

}  // namespace

void light(Node& field, Ticker& time, Vec2 at, float scale, Color color) {
  auto& glow = field.make<Sprite>(SprayLook::light);
  glow.setPosition(at);
  glow.setColor(color);
  pass(glow, time, 0.3f, [&glow, scale](float t) {
    glow.setScale(scale * (1 + 0.5f * t));
    glow.setOpacity(uint8_t(140 * (1 - t) * (1 - t)));
  });
}

void shockRing(Node& field, Ticker& time, Vec2 at, float scale, Color color) {
  auto& ring = field.make<Sprite>("Resources/battle/shock_ring.png");
  ring.setPosition(at);
  ring.setColor(color);
  pass(ring, time, 0.4f, [&ring, scale](float t) {
    const float size = scale * easeOut(t);
    ring.setScale({size, size * kFlat});
    ring.setOpacity(fading(t, 0.3f));
  });
}

void spray(Node& field, Ticker& time, Vec2 at, float scale, const SprayLook& look) {
  auto& all = field.make<Spray>(look);
  all.setPosition(at);
  all.setScale(scale);
  const float seconds = all.seconds();
  pass(all, time, seconds, [&all, seconds](float t) { all.show(t * seconds); });
}

void muzzleFlash(Node& tank, Ticker& time, Vec2 at, bool toTheRight, float scale) {
  light(tank, time, at, 0.9f * scale, {255, 196, 96});
  auto& flash = tank.make<Sprite>("Resources/battle/muzzle_flash.png");
  flash.setAnchor({0.15f, 0.5f});  // the gun moves back meanwhile
  flash.setPosition(at);
  pass(flash, time, 0.16f, [&flash, toTheRight, scale](float t) {
    const float size = scale * (0.5f + 0.6f * t);
    flash.setScale({toTheRight ? size : -size, size});
    flash.setOpacity(fading(t, 0.4f));
  });
  spray(tank, time, at, scale,
        {.picture = SprayLook::light,
         .count = 3,
         .angle = toTheRight ? 10.f : 170.f,
         .spread = 30,
         .reach = 50,
         .first = 0.35f,
         .last = 0.9f,
         .color = {214, 206, 190, 130}});
}

void explode(Node& field, Ticker& time, Vec2 at, float scale) {
  light(field, time, at, 1.8f * scale, {255, 190, 90});
  spray(field, time, at, scale, kBlastSmoke);
  auto& blast = field.make<Sprite>("Resources/battle/explosion_1.png");
  blast.setPosition(at);
  pass(blast, time, 0.45f, [&blast, scale](float t) {
    const int frame = std::min(4, 1 + int(t * 4));
    blast.setPicture("Resources/battle/explosion_" + std::to_string(frame) + ".png");
    blast.setScale(scale * (0.6f + 0.5f * t));
    blast.setOpacity(fading(t));
  });
  spray(field, time, at, scale, kSparks);
}

void scorch(Node& ground, Ticker& time, Vec2 at, float scale) {
  auto& patch = ground.make<Sprite>(SprayLook::light);
  patch.setZ(-1);  // the tanks stand on it
  patch.setPosition(at);
  patch.setColor({24, 18, 14});
  patch.setScale(Vec2{1.7f, 1.7f * kFlat} * scale);
  pass(patch, time, 9, [&patch](float t) { patch.setOpacity(uint8_t(170 * (1 - t * t))); });
}

void strikeGround(Node& ground, Ticker& time, Vec2 at, float scale) {
  scorch(ground, time, at, 0.7f * scale);
  light(ground, time, at, 0.9f * scale, {255, 190, 90});
  spray(ground, time, at, scale, kEarth);
  spray(ground, time, at, scale, kClods);
}

void dust(Node& tank, Ticker& time, Vec2 at) {
  spray(tank, time, at, 1, kDust);
}

void burn(Node& wreck, Ticker& time, Vec2 at) {
  for (const SprayLook& look : {kWreckSmoke, kWreckFire}) {
    auto& all = wreck.make<Spray>(look);
    all.setPosition(at);
    all.goOn(time);
  }
}

void takeAim(Node& field, Ticker& time, Vec2 at) {
  auto& ring = field.make<Sprite>("Resources/battle/shock_ring.png");
  ring.setPosition(at);
  ring.setColor({255, 70, 40});
  pass(ring, time, 0.4f, [&ring](float t) {
    ring.setScale(0.5f + 0.8f * (1 - easeOut(t)));
    ring.setOpacity(uint8_t(255 * std::min(1.f, t * 4)));
  });
}

void shoot(Node& field, Ticker& time, Vec2 from, Vec2 to, const Flight& flight,
           std::function<void()> then) {
  auto& shell = field.make<Sprite>("Resources/battle/shell.png");
  auto& trail = shell.make<Sprite>(SprayLook::light);
  trail.setAnchor({0.94f, 0.5f});
  trail.setPosition({shell.size().width, shell.size().height / 2});
  trail.setColor({255, 206, 120});
  shell.setScale(flight.scale);
  const Vec2 way = to - from;
  const auto place = [=](float t) {
    return from + way * t + Vec2{0, flight.height * 4 * t * (1 - t)};
  };
  const float unit = trail.size().width * flight.scale, longest = 1.6f * flight.trail;
  const float seconds = 0.12f + way.length() / 2600 / flight.speed, all = flight.pause + seconds;
  pass(
      shell, time, all,
      [=, &shell, &trail](float t) {
        const float flown = 1 - (1 - t) * all / seconds;
        shell.setVisible(flown >= 0);
        trail.setScale({std::min(longest, way.length() * flown / unit), 0.2f});
        const Vec2 here = place(flown), next = place(flown + 0.02f) - here;
        shell.setPosition(here);
        shell.setRotation(-std::atan2(next.y, next.x) * 57.29578f);
      },
      std::move(then));
}

void floatText(Node& field, Ticker& time, Vec2 at, FloatingText kind, const std::string& words) {
  struct Look {
    float size;
    Color color, edge;
  };
  const Look look = kind == FloatingText::Critical ? Look{36, {255, 214, 74}, {120, 20, 0}}
                    : kind == FloatingText::Damage ? Look{27, {255, 255, 255}, {120, 12, 8}}
                    : kind == FloatingText::Repair ? Look{27, {150, 255, 120}, {10, 60, 10}}
                    : kind == FloatingText::Morale ? Look{22, {255, 180, 90}, {70, 30, 0}}
                                                   : Look{25, {200, 225, 240}, {30, 40, 60}};
  for (const auto& earlier : field.children()) {  // each must be readable
    if (earlier->name() != kWords || earlier->position().x != at.x) continue;  // another tank's
    Node& told = *earlier->children().front();
    if (told.position().y < kLine)  // at the same moment
      at.y = std::min(at.y, earlier->position().y - kLine);
    else
      told.setOpacity(kRead);
  }
  auto& line = field.make<Node>(kWords);
  line.setPosition(at);
  auto& text = line.make<Text>(words, look.size);
  TextStyle style = text.style();
  style.face = FontFace::Bold;
  style.color = look.color;
  style.outline = {look.edge, 2};
  text.setStyle(style);
  text.setMaxWidth(kWordsWidth);
  const float swell = kind == FloatingText::Critical ? 0.6f : 0.25f;
  pass(line, time, 0.95f, [&line, &text, swell](float t) {
    text.setPosition({0, 58 * easeOut(t)});
    text.setScale(1 + swell * std::max(0.f, 1 - t * 6));
    line.setOpacity(fading(t));
  });
}
