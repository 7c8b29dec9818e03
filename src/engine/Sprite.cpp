#include "engine/Sprite.h"

#include <algorithm>

#include "engine/Canvas.h"
#include "engine/Pictures.h"

namespace {

const Picture* pictureOf(std::string_view path) {
  return path.empty() ? nullptr : &pictures().get(path);
}

// Where the borders of a nine-slice lie along one side: in the picture and in the node. A node
// smaller than both borders squeezes them.
struct Cuts {
  float source[4], target[4];
  Cuts(float from, float length, float picture, float node) {
    const float behind = std::max(0.f, picture - from - length);
    const float squeeze = std::min(1.f, node / std::max(1.f, from + behind));
    const float s[] = {0, from, picture - behind, picture};
    const float t[] = {0, from * squeeze, node - behind * squeeze, node};
    std::copy_n(s, 4, source);
    std::copy_n(t, 4, target);
  }
};

}  // namespace

void drawPicture(Canvas& canvas, const Picture& picture, const Slice& slice, Size size,
                 const Transform& transform, Color tint, bool flipX, bool flipY) {
  const Transform flip{flipX ? -1.f : 1.f,     0, 0, flipY ? -1.f : 1.f, flipX ? size.width : 0,
                       flipY ? size.height : 0};
  const Transform flipped = flipX || flipY ? transform * flip : transform;
  if (!slice) {
    canvas.picture(picture, {0, 0, picture.size.width, picture.size.height},
                   {0, 0, size.width, size.height}, flipped, tint);
    return;
  }
  const Cuts x(slice->x, slice->width, picture.size.width, size.width);
  const Cuts y(slice->y, slice->height, picture.size.height, size.height);
  for (int row = 0; row < 3; ++row) {
    for (int column = 0; column < 3; ++column) {
      const Rect source{x.source[column], y.source[row], x.source[column + 1] - x.source[column],
                        y.source[row + 1] - y.source[row]};
      const Rect target{x.target[column], size.height - y.target[row + 1],
                        x.target[column + 1] - x.target[column], y.target[row + 1] - y.target[row]};
      if (source.width > 0 && source.height > 0 && target.width > 0 && target.height > 0) {
        canvas.picture(picture, source, target, flipped, tint, true);
      }
    }
  }
}

void Sprite::setPicture(std::string_view path) {
  set(picture_, pictureOf(path));
  setSize(picture_ ? picture_->size : Size{});
}

void Sprite::drawSelf(Canvas& canvas, const Transform& transform, Color tint) {
  if (!picture_) return;
  if (shining_) canvas.setShining(true);
  drawPicture(canvas, *picture_, {}, size(), transform, tint, flipX_, flipY_);
  if (shining_) canvas.setShining(false);
}

void ImageView::setPicture(std::string_view path) {
  set(picture_, pictureOf(path));
}

void ImageView::drawSelf(Canvas& canvas, const Transform& transform, Color tint) {
  if (picture_) drawPicture(canvas, *picture_, slice_, size(), transform, tint, flipX_, flipY_);
}

void LoadingBar::setPicture(std::string_view path) {
  set(picture_, pictureOf(path));
}

void LoadingBar::setPercent(float percent) {
  set(percent_, std::clamp(percent, 0.f, 100.f));
}

void LoadingBar::drawSelf(Canvas& canvas, const Transform& transform, Color tint) {
  if (!picture_ || percent_ <= 0) return;
  const float part = percent_ / 100;
  canvas.picture(*picture_, {0, 0, picture_->size.width * part, picture_->size.height},
                 {0, 0, size().width * part, size().height}, transform, tint);
}

void Panel::setPicture(std::string_view path) {
  set(picture_, pictureOf(path));
}

void Panel::drawSelf(Canvas& canvas, const Transform& transform, Color tint) {
  if (fill_) canvas.fill({0, 0, size().width, size().height}, transform, *fill_ * tint);
  if (picture_) drawPicture(canvas, *picture_, slice_, size(), transform, tint);
}
