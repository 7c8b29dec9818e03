#pragma once

#include "engine/Node.h"
#include "engine/Ticker.h"
#include "rules/battle/Battle.h"

// The name of a second skill, with the tank that releases it, passing over the field.
class CompatSkillView : public Node {
 public:
  CompatSkillView(const Fighter& fighter, Side side, Ticker& time);
};
