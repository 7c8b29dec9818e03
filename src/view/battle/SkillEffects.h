#pragma once

#include "rules/battle/Skill.h"
#include "view/battle/Effects.h"

// Each kind of skill has its own look: its targets decide how the shells fly, its effect how they
// hit.

// `number` counts the targets of a shot, from 0.
void shootAs(SkillTarget aim, bool strongly, Node& field, Ticker& time, Vec2 from, Vec2 to,
             int number, std::function<void()> then);
void landAs(SkillEffect effect, Node& field, Ticker& time, Vec2 at, bool toTheRight, float scale);

void showRepair(Node& field, Ticker& time, Vec2 at);
void showMorale(Node& field, Ticker& time, Vec2 at, bool rises);
void showDisabled(Node& field, Ticker& time, Vec2 at);
