#include <emscripten.h>

#include "engine/Display.h"
#include "engine/Script.h"
#include "engine/Ticker.h"
#include "manager/Game.h"

// For tests that play in a browser as scripts do: the middle of a node, in parts of the page, and
// its text. Nothing if the screen shows no such node; "moving" until all has come to rest.
extern "C" EMSCRIPTEN_KEEPALIVE const char* look(const char* path) {
  static std::string seen;
  if (ticker().moving() || requests().pending()) return "moving";
  Display& display = Display::get();
  const Node* node = nodeOnScreen(display, path);
  if (!node) return "";
  const Rect box = node->bounds(), screen = display.screen();
  seen = std::to_string((box.x + box.width / 2) / screen.width) + ' ' +
         std::to_string(1 - (box.y + box.height / 2) / screen.height) + ' ' + shownText(*node);
  return seen.c_str();
}
