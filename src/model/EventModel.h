#pragma once

#include "rules/ModuleType.h"

class BaseView;

// Whether that is the screen of an event that isn't running now.
bool pauses(ModuleType module);

// Lets an event's screen go when the event ends, with what was opened from it: the player is told
// so, and where the awards are. openModule() does it for every event.
void closeWithEvent(BaseView& screen, ModuleType module);
