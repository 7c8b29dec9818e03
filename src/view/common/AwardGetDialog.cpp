#include "view/common/AwardGetDialog.h"

#include <algorithm>

#include "engine/Display.h"
#include "engine/ScrollView.h"
#include "engine/Ticker.h"
#include "utils/VxPlaySound.h"
#include "view/common/AwardItem.h"
#include "view/common/flyToCounter.h"

namespace {

constexpr size_t kInRow = 5;
constexpr Size kCell{158, 170};
constexpr float kUnderBanner = 15;
constexpr float kUnderNames = 14;  // a long name is a little higher than its cell

}  // namespace

AwardGetDialog::AwardGetDialog(const AwardList& awards)
    : BaseDialog("view/common/AwardGetDialog"), awards_(awards) {
  auto& list = layout().find<ScrollView>("scrollView");
  const size_t rows = (awards.size() + kInRow - 1) / kInRow;
  list.setInnerSize({list.size().width, float(rows) * kCell.height + kUnderBanner + kUnderNames});
  const Size inner = list.innerSize();
  // A short list stands in the middle.
  const float free = inner.height - kUnderBanner - float(rows) * kCell.height;

  for (size_t i = 0; i < awards.size(); ++i) {
    const size_t row = i / kInRow, inRow = std::min(kInRow, awards.size() - row * kInRow);
    const float x = inner.width / 2 + (float(i % kInRow) - float(inRow - 1) / 2) * kCell.width;
    const float top = inner.height - kUnderBanner - free / 2 - float(row) * kCell.height;
    auto& item = list.content().make<AwardItem>(awards[i], true);
    item.setPosition({x, top - (kCell.height - AwardItem::nameHeight) / 2});
    // One after the other they come in.
    const float delay = 0.06f * float(std::min(i, size_t{15}));
    item.keep(ticker().animate(0.2f + delay, [&item, delay](float t) {
      const float own = std::max(0.f, (t * (0.2f + delay) - delay) / 0.2f);
      item.setScale(own > 0 ? easeOutBack(own) : 0);
    }));
  }
  playSound(SoundType::Claim);
  layout().find<Button>("closeBtn").onClick([this] { back(); });
  closeAnywhere();  // but an award tells what it is
  stayUntilSeen();
}

void AwardGetDialog::fit() {
  BaseDialog::fit();
  // Designed for the narrowest screen.
  const Rect screen = Display::get().screen();
  layout().find("bg").setSize({screen.width, screen.height});
}

// Below the banner, which fills the screen's upper edge.
float AwardGetDialog::messageDepth() const {
  constexpr float kMessage = 44;
  const Vec2 below = toScreen().inverse()(layout().find("top").toScreen()(Vec2{0, -kMessage / 2}));
  return Display::get().above() + size().height - below.y;
}

void AwardGetDialog::back() {
  if (!isSeen()) return;
  auto& list = layout().find<ScrollView>("scrollView");
  const Rect sight = list.bounds();
  const auto items = list.content().children();
  for (size_t i = 0; i < awards_.size(); ++i) {
    const Rect place = items[i]->bounds();
    if (sight.contains({place.x + place.width / 2, place.y + place.height / 2}))
      flyToCounter(*items[i], awards_[i]);
  }
  close();
}
