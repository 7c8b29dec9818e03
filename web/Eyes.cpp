#include <emscripten.h>

#include "engine/Display.h"
#include "engine/Script.h"
#include "engine/Ticker.h"
#include "manager/Game.h"

// For tests that play in a browser as scripts do.

extern "C" {

// Lets time pass as quickly as this machine can, up to an answer that has to be awaited. Gives what
// is left of it.
EMSCRIPTEN_KEEPALIVE double pass(double seconds) {
  constexpr float frame = 1 / 60.f;
  Display::get().step(0);  // an answer may have come
  for (; seconds > 0 && !requests().pending(); seconds -= frame) Display::get().step(frame);
  return seconds;
}

// The middle of a node, in parts of the page, and its text. Nothing if the screen shows no such
// node; "moving" until all has come to rest.
EMSCRIPTEN_KEEPALIVE const char* look(const char* path) {
  static std::string seen;
  pass(0.01);  // the last touch may have begun something
  for (int i = 0; i < 100 && ticker().moving() && !requests().pending(); ++i) pass(0.1);
  if (ticker().moving() || requests().pending()) return "moving";
  Display& display = Display::get();
  const Node* node = nodeOnScreen(display, path);
  if (!node) return "";
  const Rect box = node->bounds(), screen = display.screen();
  seen = std::to_string((box.x + box.width / 2) / screen.width) + ' ' +
         std::to_string(1 - (box.y + box.height / 2) / screen.height) + ' ' + shownText(*node);
  return seen.c_str();
}
}
