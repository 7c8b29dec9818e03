#pragma once

#include <string>

#include "view/battle/Spray.h"

// What flashes up on the battle field and is gone. Each is a node that removes itself.

// The parts
void light(Node& field, Ticker& time, Vec2 at, float scale, Color color);
void shockRing(Node& field, Ticker& time, Vec2 at, float scale, Color color);
void spray(Node& field, Ticker& time, Vec2 at, float scale, const SprayLook& look);

// What is made of them
void muzzleFlash(Node& tank, Ticker& time, Vec2 at, bool toTheRight, float scale);
void explode(Node& field, Ticker& time, Vec2 at, float scale);
void scorch(Node& ground, Ticker& time, Vec2 at, float scale);  // burnt earth, for a while
void strikeGround(Node& ground, Ticker& time, Vec2 at, float scale);
void dust(Node& tank, Ticker& time, Vec2 at);
void burn(Node& wreck, Ticker& time, Vec2 at);  // as long as the wreck is there
void takeAim(Node& field, Ticker& time, Vec2 at);

// A shell on its way; `then` when it is there.
struct Flight {
  float height = 30;  // of its arc
  float speed = 1;
  float trail = 1;
  float scale = 1;
  float pause = 0;  // before it is fired
};
void shoot(Node& field, Ticker& time, Vec2 from, Vec2 to, const Flight& flight,
           std::function<void()> then);

enum class FloatingText { Damage, Critical, Miss, Repair, Morale };
void floatText(Node& field, Ticker& time, Vec2 at, FloatingText kind, const std::string& text);
