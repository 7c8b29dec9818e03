#include "view/fightJapan/SpeakDialog.h"

#include "engine/Ticker.h"

namespace {
constexpr float kSeconds = 6;  // enough to read him twice
}

SpeakDialog::SpeakDialog() : BaseItem("view/fightJapan/SpeakDialog") {
  keep(ticker().animate(0.3f, [this](float t) { setOpacity(uint8_t(255 * t)); }));
  keep(ticker().every(kSeconds, [this] { remove(); }));
}

void SpeakDialog::fit(Size screen) {
  layout().setSize(screen);
  layout().layOut();
}
