#include "view/guide/Guide.h"

#include "engine/Display.h"
#include "widget/ViewStack.h"

GuideLayer::GuideLayer() : layer_(&views().notices().make<Node>("guide")) {
  layer_->setZ(-1);  // below toasts and the curtain
}

GuideLayer::~GuideLayer() {
  layer_->remove();
}

void GuideLayer::say(const DialogueGuide::Line& line, std::function<void()> next) {
  clear();
  touches().interrupted();
  layer_->make<DialogueGuide>(line, std::move(next));
}

void GuideLayer::point(const ClickGuide::Prompt& prompt) {
  clear();
  layer_->make<ClickGuide>(prompt).follow(0);  // only on the stage does it know where it stands
}

void GuideLayer::cover() {
  clear();
  auto& cover = layer_->make<Panel>();
  cover.setName("cover");
  const Rect screen = Display::get().screen();
  cover.setPosition({screen.x, screen.y});
  cover.setSize({screen.width, screen.height});
  cover.setTouchable(true);
}

void GuideLayer::clear() {
  layer_->removeChildren();
}
