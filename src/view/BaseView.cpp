#include "view/BaseView.h"

#include <algorithm>

#include "engine/Display.h"
#include "widget/ViewStack.h"

namespace {

constexpr Size kBackground{1280, 720};

// A layout of this height fills the screen; a lower one is a window of its own in the middle.
constexpr float kLowestScreen = 600;

}  // namespace

BaseView::BaseView(std::string_view path, const HandlerProvider& provider) : BaseItem(path, provider) {
  for (const auto& child : layout().children()) {
    const Size size = child->size();
    const Vec2 scale = child->scale();
    if (size.width * scale.x >= kBackground.width && size.height * scale.y >= kBackground.height &&
        !dynamic_cast<Text*>(child.get())) {
      backgrounds_.push_back({child.get(), scale});
    }
  }
}

void BaseView::close() { views().close(*this); }

void BaseView::fit() {
  const Display& display = Display::get();
  const Size stage = const_cast<Display&>(display).stage().size();
  setSize(stage);
  const Size canvas = this->canvas();
  Node& root = layout();
  if (canvas.height < kLowestScreen) {  // its origin, or its middle, in the middle of the stage
    root.setPosition({(stage.width - canvas.width) / 2, (stage.height - canvas.height) / 2});
    return;
  }
  const float scale = stage.height / canvas.height;
  root.setScale(scale);
  root.setSize({stage.width / scale, canvas.height});
  root.layOut();

  // What isn't pinned stays with the middle, where the backgrounds are.
  const float shift = (root.size().width - canvas.width) / 2;
  for (const auto& child : root.children()) {
    const auto& rules = child->rules();
    if (rules && rules->x.pin == LayoutRules::Pin::None && !rules->x.percentPosition &&
        !rules->x.percentSize) {
      child->setPosition({rules->position.x + shift, child->position().y});
    }
  }

  // Longer and higher screens than the stage are filled by larger backgrounds.
  const Rect screen = display.screen();
  const float cover = std::max({1.f, screen.width / kBackground.width, screen.height / kBackground.height});
  for (const Background& background : backgrounds_) background.node->setScale(background.scale * cover);
}

BaseDialog::BaseDialog(std::string_view layout, const HandlerProvider& provider)
    : BaseView(layout, provider) {
  auto backdrop = std::make_unique<Panel>();
  backdrop->setName("backdrop");
  backdrop->setFill(Color{0, 0, 0, 160});
  backdrop->setTouchable(true);
  backdrop->setZ(-1);
  backdrop_ = &add(std::move(backdrop));
}

void BaseDialog::fit() {
  BaseView::fit();
  const Rect screen = Display::get().screen();
  backdrop_->setPosition({screen.x, screen.y});
  backdrop_->setSize({screen.width, screen.height});
}

void BaseDialog::closeOutside() {
  backdrop_->onClick([this] { back(); });
}
