#include "engine/Touch.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "engine/ScrollView.h"

namespace {

constexpr float kPressSlack = 12;  // a finger never rests quite still: beyond this it scrolls
constexpr float kWheelTurn = 60;
constexpr float kFingertip = 16;  // a finger misses small buttons by as much
constexpr float kSmall = 80;      // in height or width

using Phase = Touch::Phase;

bool covers(const Node& node, Vec2 position) {
  const Vec2 inside = node.toScreen().inverse()(position);
  return Rect{0, 0, node.size().width, node.size().height}.contains(inside);
}

// The same with the position in the space of the node's parent, which spares the way up the tree.
Widget* topmost(Node& node, Vec2 position) {
  if (!node.visible()) return nullptr;
  const Vec2 inside = node.toParent().inverse()(position);
  const bool covered = Rect{0, 0, node.size().width, node.size().height}.contains(inside);
  if (node.clips() && !covered) return nullptr;
  const auto children = node.children();
  for (auto child = children.rbegin(); child != children.rend(); ++child) {
    if (Widget* hit = topmost(**child, inside)) return hit;
  }
  auto* widget = covered ? dynamic_cast<Widget*>(&node) : nullptr;
  return widget && widget->touchable() ? widget : nullptr;
}

// What closes a dialog from outside, scrolls or only lies behind the rest.
bool isGround(const Widget& widget, const Node& root) {
  const Rect box = widget.bounds(), all = root.bounds();
  return box.width * box.height > all.width * all.height / 5;
}

// The innermost list around a node for which that is true.
template <class Is>
ScrollView* listAround(Node* node, Is is) {
  for (; node; node = node->parent()) {
    auto* list = dynamic_cast<ScrollView*>(node);
    if (list && list->touchable() && is(*list)) return list;
  }
  return nullptr;
}

bool isSmall(const Widget& widget) {
  const Rect box = widget.bounds();
  return std::min(box.width, box.height) < kSmall;
}

// Of buttons of one size that overlap, as round ones do whose pictures have clear corners, the one
// whose middle is nearest.
Widget* nearest(Widget* hit, Vec2 position) {
  const auto away = [position](const Node& node) {
    const Rect box = node.bounds();
    return (position - Vec2{box.x + box.width / 2, box.y + box.height / 2}).length();
  };
  for (const auto& child : hit->parent()->children()) {
    auto* twin = dynamic_cast<Widget*>(child.get());
    if (!twin || !twin->visible() || !twin->touchable() || !twin->hasClick()) continue;
    if (twin->size() != hit->size() || !covers(*twin, position)) continue;
    if (away(*twin) < away(*hit)) hit = twin;
  }
  return hit;
}

// The widget that a finger there is meant for: beside a small button, on nothing else, it is the
// button. In a list the finger may also begin to scroll, so one outside it doesn't count.
Widget* meant(Node& root, Vec2 position) {
  Widget* hit = TouchRouter::at(root, position);
  if (hit && !isGround(*hit, root)) return hit->hasClick() ? nearest(hit, position) : hit;
  const auto listOf = [](Node* node) { return listAround(node, [](auto&) { return true; }); };
  for (int turn = 0; turn < 8; ++turn) {
    const float angle = float(turn) * std::numbers::pi_v<float> / 4;
    const Vec2 beside = position + Vec2{std::cos(angle), std::sin(angle)} * kFingertip;
    Widget* near = TouchRouter::at(root, beside);
    if (near && near->hasClick() && isSmall(*near) && listOf(near) == listOf(hit)) return near;
  }
  return hit;
}

}  // namespace

Widget* TouchRouter::at(Node& root, Vec2 position) {
  const Node* above = root.parent();
  return topmost(root, above ? above->toScreen().inverse()(position) : position);
}

void TouchRouter::tell(Widget& widget, Phase phase, Vec2 position, bool inside) const {
  widget.touch({phase, position, start_, inside});
}

void TouchRouter::scroll(ScrollView& list, Vec2 from) {
  list_ = &list;
  last_ = from;
  list.grab();
}

void TouchRouter::began(Node& root, Vec2 position) {
  cancel();
  left_ = nullptr;
  isDragged_ = false;
  root_ = &root;
  Widget* hit = meant(root, position);
  doubleTap_.begins(hit, position);
  start_ = position;
  // A touch on a list that still glides holds it, whatever row lies there. One that comes too late
  // for what lay there can still scroll.
  const bool late = doubleTap_.isLate(hit, position);
  if (auto* list = listAround(hit, [late](auto& list) { return late || list.glides(); })) {
    return scroll(*list, position);
  }
  if (late) return;
  holder_ = hit;
  if (hit) tell(*hit, Phase::Began, position, true);
}

void TouchRouter::moved(Vec2 position) {
  if (holder_ && !holder_->standsIn(*root_)) cancel();
  const Vec2 way = position - start_;
  if (holder_ && !isDragged_ && way.length() > kPressSlack) {
    if (auto* list = listAround(&holder_->underFinger(start_),
                                [&](auto& list) { return list.scrolls(way); })) {
      if (holder_->dragged()) left_ = holder_;
      tell(*std::exchange(holder_, nullptr), Phase::Cancelled, position, false);
      scroll(*list, start_ + way * (kPressSlack / way.length()));
      released();
    }
  }
  if (list_ && left_ && !covers(*list_, position)) {
    std::exchange(list_, nullptr)->release();
    isDragged_ = true;
    holder_ = std::exchange(left_, nullptr);
    tell(*holder_, Phase::Began, position, true);
  }
  if (list_)
    list_->drag(std::exchange(last_, position), position);
  else if (holder_)
    tell(*holder_, Phase::Moved, position, covers(*holder_, position));
}

void TouchRouter::ended(Vec2 position) {
  release(position);
  released();
}

void TouchRouter::release(Vec2 position) {
  if (list_) return std::exchange(list_, nullptr)->release();
  if (holder_ && !holder_->standsIn(*root_)) cancel();
  if (!holder_) return;
  // Something else may lie over it by now.
  const Widget* hit = meant(*root_, position);
  const bool inside = hit && hit->standsIn(*holder_);
  // Who has missed a button taps again at once.
  if (inside && holder_->hasClick()) doubleTap_.tapped(*holder_, position);
  if (inside) tapped(*holder_);
  tell(*std::exchange(holder_, nullptr), Phase::Ended, position, inside);
}

void TouchRouter::cancel() {
  if (list_) std::exchange(list_, nullptr)->release();
  if (!holder_) return;
  tell(*std::exchange(holder_, nullptr), Phase::Cancelled, start_, false);
  released();
}

void TouchRouter::wheel(Node& root, Vec2 position, Vec2 turns) {
  Widget* hit = at(root, position);
  // Most wheels turn one way only, and move a list that goes across as well.
  for (const Vec2 way : {turns, Vec2{-turns.y, 0}}) {
    auto* list = listAround(hit, [&](auto& list) { return list.scrolls(way); });
    if (list) return list->scrollBy({way.x * kWheelTurn, -way.y * kWheelTurn});
  }
}

bool TouchRouter::holds(const Node& node) const {
  return holder_ && holder_->standsIn(node);
}

void TouchRouter::forget(const Widget& widget) {
  if (holder_ == &widget) holder_ = nullptr;
  if (list_ == &widget) list_ = nullptr;
  if (left_ == &widget) left_ = nullptr;
}

TouchRouter& touches() {
  static TouchRouter instance;
  return instance;
}
