#pragma once

#include "engine/Widget.h"

// What looks like one thing takes taps as one thing: a control that is smaller than its picture and
// caption also takes those on this part of its space.
inline void addTouchArea(Widget& control, const Rect& place) {
  auto& area = control.make<Widget>("touchArea");
  area.setPosition({place.x, place.y});
  area.setSize({place.width, place.height});
  area.setZ(-1);
  area.onTouch([&control](const Touch& touch) { control.touch(touch); });
}
