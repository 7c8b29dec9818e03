#pragma once

#include <functional>

#include "engine/Node.h"
#include "engine/Touch.h"

// A node that may take touches. What takes a touch keeps it from what is drawn behind.
class Widget : public Node {
 public:
  using Node::Node;
  ~Widget() override;

  bool touchable() const { return touchable_; }
  void setTouchable(bool touchable) { touchable_ = touchable; }

  // Called when a touch begins and ends on the widget. Makes it touchable.
  void onClick(std::function<void()> handler);
  bool hasClick() const { return bool(click_); }

  // For widgets that follow the finger. A `dragged` one can be taken out of the list around it: the
  // finger may scroll that first, and has the widget again once it leaves the list.
  void onTouch(std::function<void(const Touch&)> handler, bool dragged = false);
  bool dragged() const { return dragged_; }

  // Where a finger that moves on this widget looks for a list to scroll: around itself.
  virtual Node& underFinger(Vec2) { return *this; }

  void touch(const Touch& touch);  // called by TouchRouter

 protected:
  virtual void touched(const Touch&) {}
  virtual bool clickable() const { return true; }

 private:
  std::function<void()> click_;
  std::function<void(const Touch&)> follow_;
  bool touchable_ = false, dragged_ = false;
};
