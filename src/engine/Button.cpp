#include "engine/Button.h"

#include "engine/Pictures.h"

namespace {
constexpr float kPressed = 0.94f;  // how large a held button is
}

Button::Button() {
  setAnchor({0.5f, 0.5f});
  setTouchable(true);
}

void Button::setPictures(std::string_view normal, std::string_view pressed,
                         std::string_view disabled) {
  const auto get = [](std::string_view path) {
    return path.empty() ? nullptr : &pictures().get(path);
  };
  set(normal_, get(normal));
  set(pressedLook_, get(pressed));
  set(disabled_, get(disabled));
}

Text& Button::titleText() {
  if (!title_) {
    title_ = std::make_unique<Text>();
    fitTitle();
  }
  return *title_;
}

void Button::fitTitle() {
  if (!title_) return;
  title_->setPosition({size().width / 2, size().height / 2});
  title_->setMaxWidth(size().width * 0.9f);
}

void Button::setTitle(std::string_view title) {
  titleText().setText(title);
}

void Button::setTitleStyle(const TextStyle& style) {
  titleText().setStyle(style);
}

void Button::setSize(Size size) {
  Node::setSize(size);
  fitTitle();
}

void Button::setEnabled(bool enabled, std::string whyNot) {
  set(enabled_, enabled);
  whyNot_ = std::move(whyNot);
}

void Button::touched(const Touch& touch) {
  const bool over = touch.phase == Touch::Phase::Ended || touch.phase == Touch::Phase::Cancelled;
  set(held_, enabled_ && touch.inside && !over);
  const bool tapped = touch.phase == Touch::Phase::Ended && touch.inside;
  if (tapped && !enabled_ && touches().onRefused) touches().onRefused(whyNot_);
}

// A held button gives way, with its captions; touches still find it as large as it is.
void Button::draw(Canvas& canvas, const Transform& parent, Color tint) {
  const Vec2 fixed = position() * (1 - kPressed);
  const Transform smaller{kPressed, 0, 0, kPressed, fixed.x, fixed.y};
  Node::draw(canvas, held_ ? parent * smaller : parent, tint);
}

void Button::drawSelf(Canvas& canvas, const Transform& transform, Color tint) {
  const bool dim = !enabled_ || !bright_;
  const Picture* picture = dim ? disabled_ : held_ ? pressedLook_ : normal_;
  if (!picture) picture = normal_;
  // Without a picture for a state the normal one, darker.
  const bool plain = picture == normal_ && (dim || held_);
  const Color shade = dim ? dimmed : Color{190, 190, 190};
  if (plain) tint = tint * shade;
  if (picture) drawPicture(canvas, *picture, slice_, size(), transform, tint, flipX_, flipY_);
  if (title_) title_->draw(canvas, transform, tint);
}
