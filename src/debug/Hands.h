#pragma once

#include <functional>
#include <string>

#include "engine/Display.h"

// Touches the game as automatic players do, and waits for its answers.
class Hands {
 public:
  static constexpr float frame = 1 / 30.f;

  Hands(Display& display, const std::function<bool()>& busy) : display_(display), busy_(busy) {}

  // Until answers and animations are over. A battle's last longer than the patience, in seconds.
  void rest(float patience = 6);
  void tap(Vec2 place);
  void back();  // the back key

  // Back to the city by what the screens show for that, as on a device without a back key. Throws
  // std::runtime_error if a screen can't be left.
  void goHome();
  // Tries to close the topmost screen, in another way with each attempt.
  void leave(int attempt);

 private:
  Display& display_;
  const std::function<bool()>& busy_;
};

std::string screenName();  // of the topmost screen
bool isInCity();
Vec2 middleOf(const Node& node);
// A caption, or what has been typed; not what stands in its descendants.
std::string textOf(const Node& node);
// Whether a touch in its middle is taken by it, or by what holds it.
bool reachable(Display& display, const Node& control);
// A badge, or a button that claims something, over which light passes.
bool isDot(const Node& node);

template <class Visit>
void eachVisible(const Node& node, const Visit& visit) {
  if (!node.visible()) return;
  visit(node);
  for (const auto& child : node.children()) eachVisible(*child, visit);
}
