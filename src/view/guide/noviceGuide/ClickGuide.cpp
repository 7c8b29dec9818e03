#include "view/guide/noviceGuide/ClickGuide.h"

#include <algorithm>
#include <cmath>

#include "engine/Display.h"
#include "engine/ScrollView.h"
#include "engine/Text.h"
#include "engine/Ticker.h"
#include "widget/ViewStack.h"

namespace {

constexpr float kRing = 90, kNudge = 0.35f;
constexpr float kWidest = 280;    // larger targets have the ring on them, not around them
constexpr float kArrowAway = 62;  // distance from the arrow's middle to the target's edge

// The unit vector in which an arrow of that code points.
Vec2 wayOf(int arrow) {
  const float angle = float(arrow - 1) * float(M_PI) / 4;
  return {std::sin(angle), std::cos(angle)};
}

// Scrolls the lists around it, the town too: not just to their edge, where other controls lie.
void bringIntoView(Node& node) {
  for (Node* outer = node.parent(); outer; outer = outer->parent()) {
    auto* list = dynamic_cast<ScrollView*>(outer);
    if (!list) continue;
    const Transform inside = list->content().toScreen().inverse();
    const Rect box = node.bounds();
    const Vec2 low = inside({box.x, box.y});
    const Vec2 high = inside({box.x + box.width, box.y + box.height});
    const auto margin = [](float view, float box) {
      return std::clamp((view - box) / 2, 0.f, view / 4);
    };
    const Size size{high.x - low.x, high.y - low.y};
    const float x = margin(list->size().width, size.width);
    const float y = margin(list->size().height, size.height);
    list->show({low.x - x, low.y - y, size.width + 2 * x, size.height + 2 * y});
  }
}

// The part of the rectangle that lies on the screen.
Rect within(const Rect& screen, const Rect& rect) {
  const Vec2 low{std::max(rect.x, screen.x), std::max(rect.y, screen.y)};
  return {low.x, low.y, std::min(rect.x + rect.width, screen.x + screen.width) - low.x,
          std::min(rect.y + rect.height, screen.y + screen.height) - low.y};
}

// Keeps taps from all other controls. Letters and lists can still be read, unless the target would
// scroll away with them.
class Guard : public Panel {
 public:
  Guard(const Node& target, std::weak_ptr<void> life) : target_(target), life_(std::move(life)) {}
  Node& underFinger(Vec2 start) override {
    const bool isThere = views().top() && !life_.expired();
    Node* found = isThere ? TouchRouter::at(*views().top(), start) : nullptr;
    for (Node* outer = found; outer; outer = outer->parent()) {
      if (dynamic_cast<ScrollView*>(outer) && target_.standsIn(*outer)) return *this;
    }
    return found ? *found : *this;
  }

 private:
  const Node& target_;
  std::weak_ptr<void> life_;
};

}  // namespace

ClickGuide::ClickGuide(const Prompt& prompt)
    : BaseItem("view/guide/noviceGuide/ClickGuide"), prompt_(prompt) {
  find("left").setVisible(false);
  find("right").setVisible(false);
  find("mark").setVisible(prompt.target);
  find("mark_icon").setVisible(false);  // a ring that can be stretched takes its place
  ring_ = &find("mark").make<ImageView>();
  ring_->setPicture("Resources/guide/lead_23.png");
  ring_->setSlice(Rect{44, 44, 2, 2});
  find("arrow").setVisible(false);
  if (!prompt.target) return;
  const auto life = std::make_shared<int>();
  prompt.target->keep(Subscription(life));
  target_ = life;
  for (Panel*& panel : around_) {
    if (prompt.isOffer) break;
    panel = &make<Guard>(*prompt.target, target_);
    panel->setZ(-1);
    panel->onClick([this] { nudge_ = kNudge; });
  }
  bringIntoView(*prompt.target);
  frame_ = ticker().everyFrame([this](float seconds) { follow(seconds); });
}

void ClickGuide::follow(float seconds) {
  if (!prompt_.target) return;
  if (target_.expired()) return remove();
  time_ += seconds;
  nudge_ = std::max(0.f, nudge_ - seconds);
  const Rect screen = Display::get().screen();
  // Of a target that reaches beyond the screen, such as a list, what can be seen.
  const Transform inside = toScreen().inverse();
  const Rect bounds = prompt_.target->bounds();
  const Vec2 low = inside({bounds.x, bounds.y});
  const Vec2 high = inside({bounds.x + bounds.width, bounds.y + bounds.height});
  const Rect box = within(screen, {low.x, low.y, high.x - low.x, high.y - low.y});
  const float right = box.x + box.width, top = box.y + box.height;
  const Vec2 middle{box.x + box.width / 2, box.y + box.height / 2};

  Node& mark = find("mark");
  mark.setPosition(middle);
  const float fits = std::clamp(std::min(box.width, box.height) / 70, 1.f, 1.5f);
  const bool isLine = dynamic_cast<Text*>(prompt_.target);
  const bool isWide = box.width > 1.5f * box.height && box.width < kWidest;
  // A card or an icon with its name, which the ring would hide.
  const bool isCard =
      !isWide && box.width < 240 && (box.width > 1.3f * kRing || box.width > 1.1f * box.height);
  // It frames a whole list, whose rows it would hide.
  const bool isList = dynamic_cast<ScrollView*>(prompt_.target);
  const float pulse = std::sin(time_ * 6) + 12 * nudge_;
  if (isList) {
    ring_->setSize({box.width + 12, box.height + 12});
    mark.setScale(1 + 0.012f * pulse);
  } else if (isLine) {  // it must stay readable, and so must the lines above and below
    const float flat = (box.height + 12) / kRing;
    ring_->setSize({(box.width + 30) / flat, kRing});
    mark.setScale(flat * (1 + 0.02f * pulse));
  } else if (isCard) {
    const Rect frame = within(screen, {box.x - 13, box.y - 13, box.width + 26, box.height + 26});
    ring_->setSize({frame.width, frame.height});
    mark.setPosition({frame.x + frame.width / 2, frame.y + frame.height / 2});
    mark.setScale(1 + 0.03f * pulse);
  } else {
    ring_->setSize({isWide ? std::max(kRing, (box.width + 26) / fits) : kRing, kRing});
    mark.setScale(fits * (1 + 0.07f * pulse));
  }

  const Vec2 way = wayOf(prompt_.arrow);
  const float half = (std::abs(way.x) > 0.5f ? box.width : box.height) / 2;
  const float away = std::min(half, kWidest / 2) + kArrowAway + 9 * std::sin(time_ * 6);
  Node& arrow = find("arrow");
  arrow.setVisible(prompt_.arrow > 0);
  arrow.setPosition(middle - way * away);
  arrow.setRotation(float(prompt_.arrow - 1) * 45);

  if (!around_[0]) return;
  const Rect parts[] = {{screen.x, screen.y, screen.width, box.y - screen.y},
                        {screen.x, top, screen.width, screen.y + screen.height - top},
                        {screen.x, box.y, box.x - screen.x, box.height},
                        {right, box.y, screen.x + screen.width - right, box.height}};
  for (size_t i = 0; i < around_.size(); ++i) {
    around_[i]->setPosition({parts[i].x, parts[i].y});
    around_[i]->setSize({parts[i].width, parts[i].height});
  }
}
