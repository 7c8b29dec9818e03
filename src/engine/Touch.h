#pragma once

#include <functional>

#include "engine/Geometry.h"
#include "engine/Subscription.h"

class Node;
class ScrollView;
class Widget;

// What a widget learns of the finger that holds it.
struct Touch {
  enum class Phase : uint8_t { Began, Moved, Ended, Cancelled };
  Phase phase;
  Vec2 position, start;  // on the screen
  bool inside;           // whether it lies on the widget
};

// Leads the finger through the tree. The topmost widget that takes touches holds it until it
// leaves. One that moves on inside a list scrolls that instead, and presses nothing.
class TouchRouter {
 public:
  void began(Node& root, Vec2 position);
  void moved(Vec2 position);
  void ended(Vec2 position);
  void cancel();

  // Turns of a mouse's wheel, right and up.
  static void wheel(Node& root, Vec2 position, Vec2 turns);

  // The topmost widget there that takes touches, or null.
  static Widget* at(Node& root, Vec2 position);

  void forget(const Widget& widget);  // it is being destroyed

  std::function<void()> onPress;  // whatever was pressed, before it does its work
  Signal<const Widget&> tapped;   // a touch has ended on it, also on what can't be pressed

 private:
  void scroll(ScrollView& list, Vec2 from);
  void tell(Widget& widget, Touch::Phase phase, Vec2 position, bool inside) const;

  Node* root_ = nullptr;        // used only while one of these two stands below it
  Widget* holder_ = nullptr;    // that the finger presses, or
  ScrollView* list_ = nullptr;  // that it moves
  Vec2 start_, last_;
};

TouchRouter& touches();
