#pragma once

#include <string>

#include "view/battle/Spray.h"

// Short effects on the battle field. Each is a node that removes itself.

// Basic effects
void light(Node& field, Ticker& time, Vec2 at, float scale, Color color);
void shockRing(Node& field, Ticker& time, Vec2 at, float scale, Color color);
void spray(Node& field, Ticker& time, Vec2 at, float scale, const SprayLook& look);

// Combined effects
void muzzleFlash(Node& tank, Ticker& time, Vec2 at, bool toTheRight, float scale);
void explode(Node& field, Ticker& time, Vec2 at, float scale);
void scorch(Node& ground, Ticker& time, Vec2 at, float scale);  // burnt earth, which fades
void strikeGround(Node& ground, Ticker& time, Vec2 at, float scale);
void dust(Node& tank, Ticker& time, Vec2 at);
void burn(Node& wreck, Ticker& time, Vec2 at);  // lasts until the wreck is removed
void takeAim(Node& field, Ticker& time, Vec2 at);

// The flight of a shell; shoot() calls `then` when it hits.
struct Flight {
  float height = 30;  // height of the arc
  float speed = 1;
  float trail = 1;
  float scale = 1;
  float pause = 0;  // delay before the shot
};
void shoot(Node& field, Ticker& time, Vec2 from, Vec2 to, const Flight& flight,
           std::function<void()> then);

enum class FloatingText { Damage, Critical, Miss, Repair, Morale };
void floatText(Node& field, Ticker& time, Vec2 at, FloatingText kind, const std::string& text);
