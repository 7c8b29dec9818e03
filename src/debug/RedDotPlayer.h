#pragma once

#include <functional>

class Display;

// An automatic player who wants no red dot left: it presses along each of them, from the city to
// what it offers, until all are out, and then does what the city's hint says. The script's verb is
// `follow`.
//
// Throws std::runtime_error for a dot or a hint that never goes out.
void followRedDots(Display& display, const std::function<bool()>& busy);
