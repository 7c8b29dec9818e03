#pragma once

#include "engine/Sprite.h"

// A window onto a container that is larger than itself.
class ScrollView : public Panel {
 public:
  enum class Direction : uint8_t { Vertical, Horizontal, Both };

  ScrollView();

  Node& content() override { return *inner_; }
  void setInnerSize(Size size);  // never smaller than the view
  Size innerSize() const { return inner_->size(); }
  void setSize(Size size) override;
  void setDirection(Direction direction) { direction_ = direction; }
  Direction direction() const { return direction_; }
  void setBounce(bool bounce) { bounce_ = bounce; }

  // How far the container is moved: right from its left edge, down from its top edge.
  Vec2 offset() const { return offset_; }
  void scrollTo(Vec2 offset);
  void scrollBy(Vec2 way) { scrollTo(offset_ + way); }
  void show(Rect part);  // scrolls as little as possible; `part` in the container's space
  [[nodiscard]] Subscription onScroll(std::function<void()> listener) {
    return scrolled_.listen(std::move(listener));
  }

  // Scrolling by touch. After release() the content glides until it rests.
  bool scrolls(Vec2 way) const;  // whether there is more content that way or the opposite way
  void grab();
  void drag(Vec2 from, Vec2 to);  // screen positions
  void release();
  bool glides() const { return bool(moving_); }

 private:
  Vec2 end() const;  // the largest offset
  Vec2 inside(Vec2 offset) const;
  void move(Vec2 offset);
  void measure(float seconds);
  void glide(float seconds);

  Node* inner_;
  Direction direction_ = Direction::Vertical;
  bool bounce_ = false;
  Vec2 offset_;
  Vec2 finger_;  // offset under the finger, which may lie beyond the end
  Vec2 way_;     // distance since the last frame
  Vec2 speed_;
  Subscription moving_;
  Signal<> scrolled_;
};
