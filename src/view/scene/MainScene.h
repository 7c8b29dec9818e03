#pragma once

#include <functional>

// Back to the main city from any screen, and then on to somewhere else. Other scenes, such as the
// mine, are left behind the curtain.
void goHome(std::function<void()> then = [] {});

// The main city's own screen, which makes one in its file: others come home without knowing it.
struct Home {
  explicit Home(void (*open)());
};
