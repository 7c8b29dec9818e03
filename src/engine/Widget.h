#pragma once

#include <functional>

#include "engine/Node.h"

struct Touch {
  enum class Phase : uint8_t { Began, Moved, Ended, Cancelled };
  Phase phase;
  Vec2 position, start;  // on the screen
  bool inside;           // whether it lies on the widget
};

// A node that may take touches. What takes a touch keeps it from what is drawn behind.
class Widget : public Node {
 public:
  using Node::Node;
  ~Widget() override;

  bool touchable() const { return touchable_; }
  void setTouchable(bool touchable) { touchable_ = touchable; }

  // Called when a touch that began on it ends on it. Binding switches its touch on.
  void onClick(std::function<void()> handler);
  bool hasClick() const { return bool(click_); }

  // For whoever follows the finger itself. A `dragged` widget keeps a touch that a list around it
  // would take for scrolling.
  void onTouch(std::function<void(const Touch&)> handler, bool dragged = false);
  bool dragged() const { return dragged_; }

  // Called by the touch's way through the tree, see TouchRouter.
  void touch(const Touch& touch);

 protected:
  virtual void touched(const Touch&) {}
  virtual bool clickable() const { return true; }

 private:
  std::function<void()> click_;
  std::function<void(const Touch&)> follow_;
  bool touchable_ = false, dragged_ = false;
};

// Leads each touch to the topmost widget that takes it, and turns drags into scrolling.
class TouchRouter {
 public:
  void began(Node& root, Vec2 position);
  void moved(Vec2 position);
  void ended(Vec2 position);
  void cancel();
  void wheel(Node& root, Vec2 position, Vec2 steps);

  // The topmost widget there that takes touches, or null.
  static Widget* at(Node& root, Vec2 position);

  bool active() const { return holder_ != nullptr; }

 private:
  void tell(Touch::Phase phase, Vec2 position);

  friend class Widget;
  void forget(const Widget* widget);

  Widget* holder_ = nullptr;
  Vec2 start_;
};

TouchRouter& touches();
