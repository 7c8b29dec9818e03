#include "engine/Widget.h"

#include "engine/ScrollView.h"

namespace {

// A finger never rests quite still: up to this far it presses, beyond it scrolls.
constexpr float kPressSlack = 12;

bool covers(const Node& node, Vec2 position) {
  const Vec2 p = node.toScreen().inverse()(position);
  return Rect{0, 0, node.size().width, node.size().height}.contains(p);
}

}  // namespace

Widget::~Widget() { touches().forget(this); }

void Widget::onClick(std::function<void()> handler) {
  click_ = std::move(handler);
  if (click_) touchable_ = true;
}

void Widget::onTouch(std::function<void(const Touch&)> handler, bool dragged) {
  follow_ = std::move(handler);
  dragged_ = dragged;
  if (follow_) touchable_ = true;
}

void Widget::touch(const Touch& touch) {
  touched(touch);
  // Copies, since a handler may bind another one, or take this widget off the screen.
  const bool clicked = touch.phase == Touch::Phase::Ended && touch.inside && clickable();
  const auto click = clicked ? click_ : nullptr;
  if (const auto follow = follow_) follow(touch);
  if (click) click();
}

Widget* TouchRouter::at(Node& root, Vec2 position) {
  if (!root.visible() || (root.clips() && !covers(root, position))) return nullptr;
  const auto children = root.children();
  for (auto child = children.rbegin(); child != children.rend(); ++child) {
    if (Widget* hit = at(**child, position)) return hit;
  }
  auto* widget = dynamic_cast<Widget*>(&root);
  return widget && widget->touchable() && covers(root, position) ? widget : nullptr;
}

void TouchRouter::tell(Touch::Phase phase, Vec2 position) {
  if (holder_) holder_->touch({phase, position, start_, covers(*holder_, position)});
}

void TouchRouter::began(Node& root, Vec2 position) {
  cancel();
  start_ = position;
  holder_ = at(root, position);
  tell(Touch::Phase::Began, position);
}

void TouchRouter::moved(Vec2 position) {
  if (!holder_) return;
  const Vec2 way = position - start_;
  if (!holder_->dragged() && !dynamic_cast<ScrollView*>(holder_) && way.length() > kPressSlack) {
    for (Node* node = holder_->parent(); node; node = node->parent()) {
      auto* scroll = dynamic_cast<ScrollView*>(node);
      if (!scroll || !scroll->touchable() || !scroll->scrolls(way)) continue;
      tell(Touch::Phase::Cancelled, position);
      holder_ = scroll;
      tell(Touch::Phase::Began, start_);
      break;
    }
  }
  tell(Touch::Phase::Moved, position);
}

void TouchRouter::ended(Vec2 position) {
  if (!holder_) return;
  Widget* holder = std::exchange(holder_, nullptr);
  holder->touch({Touch::Phase::Ended, position, start_, holder->shown() && covers(*holder, position)});
}

void TouchRouter::cancel() {
  if (Widget* holder = std::exchange(holder_, nullptr)) {
    holder->touch({Touch::Phase::Cancelled, start_, start_, false});
  }
}

void TouchRouter::wheel(Node& root, Vec2 position, Vec2 steps) {
  for (Node* node = at(root, position); node; node = node->parent()) {
    auto* scroll = dynamic_cast<ScrollView*>(node);
    if (!scroll || !scroll->scrolls(steps)) continue;
    scroll->scrollBy({steps.x * -60, steps.y * -60});
    return;
  }
}

void TouchRouter::forget(const Widget* widget) {
  if (holder_ == widget) holder_ = nullptr;
}

TouchRouter& touches() {
  static TouchRouter instance;
  return instance;
}
