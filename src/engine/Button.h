#pragma once

#include "engine/Sprite.h"
#include "engine/Text.h"

// A button with a picture for each state and a title of its own. Captions that are pictures are its
// children.
class Button : public Widget {
 public:
  Button();

  void setPictures(std::string_view normal, std::string_view pressed, std::string_view disabled);
  void setSlice(Slice slice) { set(slice_, slice); }
  void setFlip(bool x, bool y) { set(flipX_, x), set(flipY_, y); }

  void setTitle(std::string_view title);
  std::string title() const { return title_ ? title_->text() : ""; }
  void setTitleStyle(const TextStyle& style);

  // A disabled button shows its disabled picture, and a tap on it only tells why.
  void setEnabled(bool enabled, std::string whyNot);
  void enable() { setEnabled(true, ""); }
  bool enabled() const { return enabled_; }

  // The look of a disabled button, for a selected tab: it still takes touches.
  void setBright(bool bright) { set(bright_, bright); }
  bool bright() const { return bright_; }

  void setSize(Size size) override;
  void draw(Canvas& canvas, const Transform& parent, Color tint) override;

 protected:
  void touched(const Touch& touch) override;
  bool clickable() const override { return enabled_; }
  void drawSelf(Canvas& canvas, const Transform& transform, Color tint) override;

 private:
  Text& titleText();
  void fitTitle();

  const Picture* normal_ = nullptr;
  const Picture* pressedLook_ = nullptr;
  const Picture* disabled_ = nullptr;
  Slice slice_;
  bool flipX_ = false, flipY_ = false;
  bool enabled_ = true, bright_ = true, held_ = false;
  std::string whyNot_;
  std::unique_ptr<Text> title_;  // drawn by the button, not in its list of children
};
