#include "view/common/leaveWhenRead.h"

#include <cmath>

#include "engine/Ticker.h"
#include "manager/Game.h"
#include "rules/campaign/Guide.h"
#include "widget/ViewStack.h"

namespace {

constexpr float kGlance = 0.5f;
constexpr float kLeaving = 0.4f;  // a tap that was meant for the screen still ends there

// Ends with the node that it stands in.
struct Reader : Node {
  Reader(BaseView& screen, float seconds) : left(int(std::ceil(seconds / kGlance))) {
    touched = touches().tapped.listen([this, &screen](const Widget& widget) {
      if (left > 0 && widget.standsIn(screen)) waiting.end();
    });
    waiting = ticker().every(kGlance, [this, &screen] {
      if (views().top() == &screen && --left == 0) leave(screen);
    });
  }

  void leave(BaseView& screen) {
    const bool fades = !screen.opaque();
    waiting = ticker().animate(
        kLeaving,
        [&screen, fades](float t) {
          if (fades) screen.setOpacity(uint8_t(255 * (1 - t)));
        },
        [&screen] { screen.back(); });
  }

  int left;
  Subscription touched, waiting;
};

}  // namespace

void leaveWhenRead(BaseView& screen, float seconds) {
  if (!user().get<Guide>().isRunning()) screen.make<Reader>(screen, seconds);
}
