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

}  // namespace

void muzzleFlash(Node& field, Ticker& time, Vec2 at, bool toTheRight, float scale) {
  auto& flash = field.make<Sprite>("Resources/battle/muzzle_flash.png");
  flash.setAnchor({0, 0.5f});
  flash.setPosition(at);
  pass(flash, time, 0.16f, [&flash, toTheRight, scale](float t) {
    const float size = scale * (0.5f + 0.6f * t);
    flash.setScale({toTheRight ? size : -size, size});
    flash.setOpacity(fading(t, 0.4f));
  });
}

void explode(Node& field, Ticker& time, Vec2 at, float scale) {
  auto& blast = field.make<Sprite>("Resources/battle/explosion_1.png");
  blast.setPosition(at);
  pass(blast, time, 0.45f, [&blast, scale](float t) {
    const int frame = std::min(4, 1 + int(t * 4));
    blast.setPicture("Resources/battle/explosion_" + std::to_string(frame) + ".png");
    blast.setScale(scale * (0.6f + 0.5f * t));
    blast.setOpacity(fading(t));
  });
}

void smoke(Node& field, Ticker& time, Vec2 at) {
  for (int i = 0; i < 5; ++i) {
    auto& puff = field.make<Sprite>("Resources/battle/smoke.png");
    puff.setPosition(at);
    pass(puff, time, 1.1f + 0.35f * float(i), [&puff, at, i](float t) {
      puff.setPosition(at + Vec2{14 * std::sin(float(i) * 2 + t * 2), 90 * t});
      puff.setScale(0.4f + 1.1f * t);
      puff.setOpacity(uint8_t(200 * (1 - t) * std::min(1.f, t * 6)));
    });
  }
}

void shoot(Node& field, Ticker& time, Vec2 from, Vec2 to, bool strongly,
           std::function<void()> then) {
  auto& shell = field.make<Sprite>("Resources/battle/shell.png");
  shell.setScale(strongly ? 1.5f : 1);
  const Vec2 way = to - from;
  const float height = 30 + way.length() * 0.05f;
  const auto place = [=](float t) { return from + way * t + Vec2{0, height * 4 * t * (1 - t)}; };
  pass(
      shell, time, 0.12f + way.length() / 2600,
      [&shell, place](float t) {
        const Vec2 here = place(t), next = place(t + 0.02f) - here;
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
  auto& text = field.make<Text>(words, look.size);
  TextStyle style = text.style();
  style.face = FontFace::Body2;
  style.color = look.color;
  style.outline = {look.edge, 2};
  text.setStyle(style);
  const float swell = kind == FloatingText::Critical ? 0.6f : 0.25f;
  pass(text, time, 0.95f, [&text, at, swell](float t) {
    text.setPosition(at + Vec2{0, 58 * easeOut(t)});
    text.setScale(1 + swell * std::max(0.f, 1 - t * 6));
    text.setOpacity(fading(t));
  });
}
