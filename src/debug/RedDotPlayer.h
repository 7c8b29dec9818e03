#pragma once

#include <functional>

class Display;

// An automatic player who wants no red dot left: it presses along each of them, from the city to
// what it offers, until all are out. The script's verb is `follow`.
//
// Throws std::runtime_error for a dot that never goes out.
void followRedDots(Display& display, const std::function<bool()>& busy);
