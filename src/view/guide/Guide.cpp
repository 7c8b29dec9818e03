/*
 * Owns one layer among the notices and shows at most one thing on it: a speaker, a pointer or a
 * cover. Whatever is shown next clears the layer first, so callers needn't tidy up.
 */
#include "view/guide/Guide.h"

#include "engine/Display.h"
#include "engine/Ticker.h"
#include "widget/ViewStack.h"

GuideLayer::GuideLayer() : layer_(&views().notices().make<Node>("guide")) {
  layer_->setZ(-1);  // below toasts and the curtain
}

GuideLayer::~GuideLayer() {
  // The layer belongs to the notices, not to this object, and would stay there without this.
  layer_->remove();
}

void GuideLayer::say(const DialogueGuide::Line& line, std::function<void()> next) {
  clear();
  touches().interrupted();
  layer_->make<DialogueGuide>(line, std::move(next));
}

void GuideLayer::mention(const DialogueGuide::Line& line, std::function<void()> next) {
  constexpr float kNoticed = 0.5f;
  if (touches().settles()) return say(line, std::move(next));  // in answer to a tap
  clear();
  auto& panel = layer_->make<DialogueGuide>(line, std::move(next)).find<Panel>("panel");
  // For the first half second taps pass through to the screen. The panel keeps the timer itself,
  // so the callback can't outlive it if the layer is cleared sooner.
  panel.setTouchable(false);
  panel.keep(ticker().after(kNoticed, [&panel] { panel.setTouchable(true); }));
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
