#pragma once

#include <functional>
#include <string>

#include "engine/Node.h"

// The badge that says: something waits here. It follows the player's state by itself.

// Hangs one where `red_dot_position` says, or at the control's upper right corner.
void addRedDot(Node& spot, const std::string& key);
// Hangs one there that the view lights itself.
Node& makeRedDot(Node& spot, const std::string& key);

Node& makeRedDot(Node& spot, Vec2 place);  // for a spot that the table doesn't list

// Shows or hides the badge at a control's upper right corner, each time the screen says so.
void setRedDot(Node& control, bool lit);

// Lets a badge that the layout brings follow this.
void showRedDot(Node& badge, std::function<bool()> lit);
