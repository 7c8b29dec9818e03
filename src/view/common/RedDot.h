#pragma once

#include <functional>
#include <string>

#include "engine/Node.h"

// The badge that says: something waits here. It follows the player's state by itself.

// Hangs one where `red_dot_position` says, or at the control's upper right corner.
void addRedDot(Node& spot, const std::string& key);
// The same, for a view that lights it itself.
Node& makeRedDot(Node& spot, const std::string& key);

Node& makeRedDot(Node& spot, Vec2 place);  // for a spot that the table doesn't list

// At the upper right corner of a control, for a screen that tells it each time.
void setRedDot(Node& control, bool lit);

// For a badge that a layout has.
void showRedDot(Node& badge, std::function<bool()> lit);
