#pragma once

#include <functional>
#include <string>

class Display;

// Somebody who presses whatever can be pressed, above all what he hasn't pressed yet, finds the way
// back to where such things were, waits for each answer, and notices what players would stumble
// over. Prints each step and, at the end, a report of the whole run so far: buttons after which
// nothing changes, the screens that were opened, buttons that lie under something else, and entries
// that turn out to be closed.
//
// Throws std::runtime_error for what is never right: a screen without a way out, samples of the
// design left on the screen.
//
//   wander 300 7        so many steps, differently for each number
void wander(Display& display, const std::string& stepsAndSeed, const std::function<bool()>& busy);
