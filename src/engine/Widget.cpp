#include "engine/Widget.h"

Widget::~Widget() {
  touches().forget(*this);
}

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
  if (!click) return;
  if (touches().onPress) touches().onPress();
  click();
}
