#pragma once

#include <functional>

// Back to the main city from any screen, and then on to somewhere else. Other scenes, such as the
// mine, are left behind the curtain.
void goHome(std::function<void()> then = [] {});
