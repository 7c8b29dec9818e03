#pragma once

#include <optional>

#include "engine/Widget.h"

struct Picture;

// The stretchable centre of a picture, in its own units, y from its top.
using Slice = std::optional<Rect>;

void drawPicture(Canvas& canvas, const Picture& picture, const Slice& slice, Size size,
                 const Transform& transform, Color tint, bool flipX = false, bool flipY = false);

// A picture at its own size.
class Sprite : public Node {
 public:
  Sprite() { setAnchor({0.5f, 0.5f}); }
  explicit Sprite(std::string_view picture) : Sprite() { setPicture(picture); }

  void setPicture(std::string_view path);  // takes that picture's size; "" shows none
  const Picture* picture() const { return picture_; }
  void setFlip(bool x, bool y) { set(flipX_, x), set(flipY_, y); }
  void setShining(bool shining) { set(shining_, shining); }  // lights up what lies under it

 protected:
  void drawSelf(Canvas& canvas, const Transform& transform, Color tint) override;

 private:
  const Picture* picture_ = nullptr;
  bool flipX_ = false, flipY_ = false, shining_ = false;
};

// A picture stretched to the node's size.
class ImageView : public Widget {
 public:
  ImageView() { setAnchor({0.5f, 0.5f}); }

  void setPicture(std::string_view path);  // keeps the node's size; "" shows none
  const Picture* picture() const { return picture_; }
  void setSlice(Slice slice) { set(slice_, slice); }
  void setFlip(bool x, bool y) { set(flipX_, x), set(flipY_, y); }

 protected:
  void drawSelf(Canvas& canvas, const Transform& transform, Color tint) override;

 private:
  const Picture* picture_ = nullptr;
  Slice slice_;
  bool flipX_ = false, flipY_ = false;
};

// A picture of which only the left part shows, for progress and hit points.
class LoadingBar : public Widget {
 public:
  LoadingBar() { setAnchor({0.5f, 0.5f}); }

  void setPicture(std::string_view path);
  void setPercent(float percent);
  float percent() const { return percent_; }

 protected:
  void drawSelf(Canvas& canvas, const Transform& transform, Color tint) override;

 private:
  const Picture* picture_ = nullptr;
  float percent_ = 100;
};

// A rectangle with an optional colour and picture.
class Panel : public Widget {
 public:
  void setFill(std::optional<Color> fill) { set(fill_, fill); }
  void setPicture(std::string_view path);
  void setSlice(Slice slice) { set(slice_, slice); }
  void setClipping(bool clipping) { set(clipping_, clipping); }
  bool clips() const override { return clipping_; }

 protected:
  void drawSelf(Canvas& canvas, const Transform& transform, Color tint) override;

 private:
  std::optional<Color> fill_;
  const Picture* picture_ = nullptr;
  Slice slice_;
  bool clipping_ = false;
};
