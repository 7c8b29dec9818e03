#include "engine/TextField.h"

#include "engine/Ticker.h"

TextField::TextField() {
  setAnchor({0.5f, 0.5f});
  setTouchable(true);
  shown_.setAnchor({0, 0.5f});
}

TextField::~TextField() {
  if (focused_ == this) focused_ = nullptr;
}

void TextField::setText(std::string text) {
  typed_.clear();
  type(text);
}

void TextField::setPlaceholder(std::string placeholder) {
  placeholder_ = std::move(placeholder);
  refresh();
}

void TextField::setPassword(bool password) {
  password_ = password;
  refresh();
}

void TextField::setStyle(const TextStyle& style) {
  shown_.setStyle(style);
  color_ = style.color;
  refresh();
}

void TextField::setSize(Size size) {
  Node::setSize(size);
  refresh();
}

void TextField::focus() {
  if (focused_ == this) return;
  unfocus();
  focused_ = this;
  cursor_ = true;
  blink_ = ticker().every(0.5f, [this] {
    cursor_ = !cursor_;
    changed();
  });
  refresh();
}

void TextField::unfocus() {
  TextField* field = std::exchange(focused_, nullptr);
  if (!field) return;
  field->blink_.end();
  field->composed_.clear();
  field->refresh();
}

void TextField::type(std::string_view text) {
  std::u32string all = letters(typed_);
  for (const char32_t letter : letters(text)) {
    if (maxLength_ > 0 && all.size() >= size_t(maxLength_)) break;
    if (letter >= ' ' && letter != 0x7F) all += letter;
  }
  typed_ = utf8(all);
  composed_.clear();
  refresh();
  if (const auto change = change_) change();
}

void TextField::compose(std::string text) {
  composed_ = std::move(text);
  refresh();
}

void TextField::erase() {
  std::u32string all = letters(typed_);
  if (all.empty()) return;
  all.pop_back();
  typed_ = utf8(all);
  refresh();
  if (const auto change = change_) change();
}

void TextField::enter() {
  const auto enter = enter_;
  unfocus();
  if (enter) enter();
}

void TextField::touched(const Touch& touch) {
  if (touch.phase == Touch::Phase::Ended && touch.inside) focus();
}

void TextField::refresh() {
  const bool empty = typed_.empty() && composed_.empty();
  const bool hint = empty && focused_ != this;
  shown_.setText(hint        ? placeholder_
                 : password_ ? std::string(letters(typed_).size(), '*')
                             : typed_ + composed_);
  shown_.setTextColor(hint ? Color{uint8_t(color_.r / 2 + 60), uint8_t(color_.g / 2 + 60),
                                   uint8_t(color_.b / 2 + 60), color_.a}
                           : color_);
  shown_.setMaxWidth(size().width - 4);
  changed();
}

void TextField::drawSelf(Canvas& canvas, const Transform& transform, Color tint) {
  shown_.setPosition({2, size().height / 2});
  shown_.draw(canvas, transform, tint);
  if (focused_ != this || !cursor_) return;
  const float height = shown_.style().size;
  canvas.fill({shown_.size().width + 4, (size().height - height) / 2, 2, height}, transform,
              color_ * tint);
}
