#include "model/GlintModel.h"

#include <algorithm>

#include "engine/Button.h"
#include "engine/Pictures.h"
#include "engine/Ticker.h"
#include "widget/ViewStack.h"

namespace {

constexpr int kPasses = 3;  // then the screen is at rest, and nothing is drawn
constexpr float kPause = 2.5f, kPassing = 0.6f;

class Glint : public Panel {
 public:
  explicit Glint(Size button) {
    constexpr float kRim = 5;
    setName("glint");
    setPosition({kRim, kRim});
    setSize({button.width - 2 * kRim, button.height - 2 * kRim});
    setClipping(true);
    auto& light = make<Sprite>("Resources/common/particle/glint.png");
    const float half = light.size().width / 2, way = size().width + 2 * half;
    light.setPosition({-half, size().height / 2});
    // Not an animation, for which a script would wait.
    keep(ticker().everyFrame([this, &light, half, way, past = 0.f](float seconds) mutable {
      past += seconds;
      light.setPosition({way * past / kPassing - half, light.position().y});
      if (past >= kPassing) remove();
    }));
  }
};

bool saysClaim(const Node& caption) {
  if (!caption.visible()) return false;
  if (const auto* text = dynamic_cast<const Text*>(&caption)) {
    return text->text() == "领取" || text->text() == "全部领取";
  }
  const auto* sprite = dynamic_cast<const Sprite*>(&caption);
  if (!sprite || !sprite->picture()) return false;
  const std::string& path = sprite->picture()->path;
  return path.starts_with("Resources/common/txt/") && path.find("lingqu") != path.npos;
}

void passOver(Node& node) {
  if (!node.visible()) return;
  if (auto* button = dynamic_cast<Button*>(&node)) {
    if (claims(*button)) button->make<Glint>(button->size());
    return;
  }
  for (const auto& child : node.children()) passOver(*child);
}

}  // namespace

bool claims(const Node& control) {
  const auto* button = dynamic_cast<const Button*>(&control);
  return button && button->enabled() &&
         std::ranges::any_of(button->children(),
                             [](const auto& child) { return saysClaim(*child); });
}

GlintModel::GlintModel()
    : topChanged_(views().onTopChange([this] {
        left_ = kPasses;
        passing_ = ticker().every(kPause, [this] {
          if (BaseView* top = views().top()) passOver(*top);
          if (--left_ == 0) passing_.end();
        });
      })) {}
