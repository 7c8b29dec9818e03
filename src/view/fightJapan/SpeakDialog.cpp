#include "view/fightJapan/SpeakDialog.h"

#include "engine/Ticker.h"
#include "view/common/TouchArea.h"

namespace {
constexpr float kSeconds = 6;                  // enough to read him twice
constexpr Rect kOfficer{416, -130, 314, 409};  // beside his words
}  // namespace

SpeakDialog::SpeakDialog() : BaseItem("view/fightJapan/SpeakDialog") {
  keep(ticker().animate(0.3f, [this](float t) { setOpacity(uint8_t(255 * t)); }));
  keep(ticker().every(kSeconds, [this] { remove(); }));
  auto& words = find<Panel>("wordLayout");
  words.onClick([this] { remove(); });
  addTouchArea(words, kOfficer);
}

void SpeakDialog::fit(Size screen) {
  layout().setSize(screen);
  layout().layOut();
}
