#pragma once

#include <string>

#include "engine/Node.h"
#include "engine/Ticker.h"

// What flashes up on the battle field and is gone. Each is a node that removes itself.

void muzzleFlash(Node& field, Ticker& time, Vec2 at, bool toTheRight, float scale);
void explode(Node& field, Ticker& time, Vec2 at, float scale);
void smoke(Node& field, Ticker& time, Vec2 at);  // rises for a while

// A shell on its way; `then` when it is there.
void shoot(Node& field, Ticker& time, Vec2 from, Vec2 to, bool strongly,
           std::function<void()> then);

enum class FloatingText { Damage, Critical, Miss, Repair, Morale };
void floatText(Node& field, Ticker& time, Vec2 at, FloatingText kind, const std::string& text);
