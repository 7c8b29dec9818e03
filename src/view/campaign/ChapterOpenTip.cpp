#include "view/campaign/ChapterOpenTip.h"

#include <algorithm>

#include "engine/Display.h"
#include "engine/Layout.h"
#include "engine/Ticker.h"
#include "widget/ViewStack.h"

void announceChapter(ChapterId chapter) {
  constexpr float seconds = 3, fading = 0.3f;
  LayoutResult built = createLayout("view/campaign/ChapterOpenTip");
  Node& tip = views().notices().add(std::move(built.root));
  tip.setName("ChapterOpenTip");
  tip.setPosition({(Display::get().stage().size().width - built.canvas.width) / 2, 0});
  tip.find<Sprite>("sp").setPicture("Resources/campaign/chapter_" +
                                    std::to_string(static_cast<int>(chapter)) + ".png");
  tip.keep(ticker().animate(
      seconds,
      [&tip](float t) {
        const float shown = std::min({1.f, t * seconds / fading, (1 - t) * seconds / fading});
        tip.setOpacity(static_cast<uint8_t>(255 * shown));
      },
      [&tip] { tip.remove(); }));
}
