#pragma once

#include <functional>
#include <string>

class Display;

// An automatic player. It presses every control it finds, new ones first, returns to screens that
// still have some, waits for each answer and looks for flaws. Prints each step and, at the end, a
// report of the whole run: buttons without an effect, the screens that were opened, buttons covered
// by something else, and entries that turn out to be closed.
//
// Throws std::runtime_error for what is never right: a screen without a way out, samples of the
// design left on the screen.
//
//   wander 300 7        so many steps, differently for each number
//
// Now and then it puts the device down, whatever is open: an hour, until midnight or for days.
void wander(Display& display, const std::string& stepsAndSeed, const std::function<bool()>& busy,
            double& time);
