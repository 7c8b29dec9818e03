#pragma once

#include "engine/Text.h"

// What the player types: a line, or as many as its height holds. The display hands typed text to
// the field that has the focus.
class TextField : public Widget {
 public:
  TextField();
  ~TextField() override;

  std::string text() const { return utf8(typed_); }
  void setText(std::string_view text);  // doesn't call the change handler
  void setPlaceholder(std::string placeholder);
  void setMaxLength(int letters) { maxLength_ = letters; }  // 0: no limit
  void setPassword(bool password);
  bool password() const { return password_; }
  bool multiline() const;  // by its height
  void setStyle(const TextStyle& style);
  void setSize(Size size) override;

  // Called after each change by the player, and when they press enter.
  void onChange(std::function<void()> handler) { change_ = std::move(handler); }
  void onEnter(std::function<void()> handler) { enter_ = std::move(handler); }

  static TextField* focused() { return focused_; }
  void focus();
  static void unfocus();
  // To the next one that a touch would reach, as one reads; after the last comes the first.
  static void focusNext(Node& stage);

  // Input from the keyboard or an input method
  void type(std::string_view text);
  // Shows the input method's unfinished text, with `count` letters from `first` on selected.
  void compose(std::string_view text, int first, int count);
  void erase(int letters);      // before the caret; a negative number: after it
  void moveCaret(int letters);  // positive: to the right
  void enter();
  void chooseAll();            // what is typed next replaces it
  std::string chosen() const;  // to be copied; nothing of a password

  Rect caretBox() const;  // in the field's space; input methods show their choices there

 protected:
  void touched(const Touch& touch) override;
  void drawSelf(Canvas& canvas, const Transform& transform, Color tint) override;

 private:
  void insert(std::string_view text);
  void dropChosen();
  Vec2 middle() const;
  void dropUnseenSpaces();
  void refresh();
  void showCaret();

  static inline TextField* focused_ = nullptr;
  Text shown_;
  std::string placeholder_;
  std::u32string typed_, composed_;
  size_t caret_ = 0;                        // index in `typed_`
  size_t chosenFirst_ = 0, chosenEnd_ = 0;  // selected range of `composed_`
  Color color_;
  int maxLength_ = 0;
  bool password_ = false, blinks_ = false, isAllChosen_ = false;
  Subscription blinking_;
  std::function<void()> change_, enter_;
};
