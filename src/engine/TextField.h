#pragma once

#include "engine/Text.h"

// A line that the player types. The display hands typed text to the field that has the focus.
class TextField : public Widget {
 public:
  TextField();
  ~TextField() override;

  const std::string& text() const { return typed_; }
  void setText(std::string text);
  void setPlaceholder(std::string placeholder);
  void setMaxLength(int letters) { maxLength_ = letters; }  // 0: no limit
  void setPassword(bool password);
  void setStyle(const TextStyle& style);
  void setSize(Size size) override;

  // Called after each change; and when the player is done.
  void onChange(std::function<void()> handler) { change_ = std::move(handler); }
  void onEnter(std::function<void()> handler) { enter_ = std::move(handler); }

  static TextField* focused() { return focused_; }
  void focus();
  static void unfocus();

  // From the keyboard or an input method
  void type(std::string_view text);
  void compose(std::string text);  // what the input method still shows as unfinished
  void erase();
  void enter();

 protected:
  void touched(const Touch& touch) override;
  void drawSelf(Canvas& canvas, const Transform& transform, Color tint) override;

 private:
  void refresh();

  static inline TextField* focused_ = nullptr;
  Text shown_;
  std::string typed_, composed_, placeholder_;
  Color color_;
  int maxLength_ = 0;
  bool password_ = false, cursor_ = false;
  Subscription blink_;
  std::function<void()> change_, enter_;
};
