#include "view/style/DialogBaseStyle.h"

#include <algorithm>

namespace {

constexpr float kTitleHeight = 42;
constexpr float kCorner = 48;  // where the close control lies

std::string layoutOf(int style) {
  return "view/style/DialogStyle" + std::to_string(style == 6 ? 5 : style);
}

}  // namespace

DialogBaseStyle::DialogBaseStyle(int style, std::string_view title, std::function<void()> close)
    : BaseItem(layoutOf(style)), style_(style) {
  layout().find<ImageView>("frame").setTouchable(true);  // a tap there isn't one beside the dialog
  if (style == 5) return;
  // The sixth is the fifth with the fittings of the first.
  LayoutResult other;
  if (style == 6) other = createLayout("view/style/DialogStyle1");
  Node& fittings = other.root ? *other.root : layout();

  if (!title.empty()) {
    plate_ = &front_->add(fittings.find("title_bg").detach());
    auto& words = plate_->find<Sprite>("title");
    words.setPicture(title);
    // Some are drawn for a button's caption.
    words.setScale(std::max(1.f, kTitleHeight / words.size().height));
  } else {
    fittings.find("title_bg").setVisible(false);
  }
  close_ = &front_->add(fittings.find("closeBtn").detach());
  front_->find<Button>("closeBtn").onClick(std::move(close));
}

Rect DialogBaseStyle::surround(Rect content) {
  const bool small = style_ >= 5;
  const float side = small ? 22 : 8, top = plate_ ? 46 : side;
  const Rect face{content.x - side, content.y - side, content.width + 2 * side,
                  content.height + side + top};
  // The large border is drawn around the face, the small one over its edge.
  const float edge = small ? 0 : 12;
  const Rect border{face.x - edge, face.y - edge, face.width + 2 * edge, face.height + 2 * edge};
  const auto place = [](Node& node, Rect box) {
    node.setSize({box.width, box.height});
    node.setPosition({box.x + box.width / 2, box.y + box.height / 2});
  };
  place(layout().find("bg"), face);
  place(layout().find("frame"), border);
  if (style_ == 2) {
    const float height = 100, ceiling = face.y + face.height;
    place(layout().find("headBg"), {face.x + 4, ceiling - height, face.width - 8, height});
    place(layout().find("line"), {face.x + 3, ceiling - height - 10, face.width - 6, 15});
  }

  const Vec2 corner{border.x + border.width, border.y + border.height};
  Rect all = border;
  if (plate_) {
    const float scale = std::min(1.f, (border.width - 2 * kCorner) / plate_->size().width);
    plate_->setScale(scale);
    plate_->setPosition({border.x + border.width / 2, corner.y + (style_ == 3 ? 3 : 5)});
    all.height += plate_->size().height * scale / 2 + 5;
  }
  if (close_) {
    close_->setScale(small ? 0.75f : 1);
    close_->setPosition(corner + Vec2{7.5f, style_ == 3 ? 20.5f : 22.5f});
    all.width += 7.5f;
    all.height = std::max(all.height, border.height + 22.5f);
  }
  return all;
}
