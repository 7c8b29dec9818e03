#include "widget/SceneTransition.h"

#include <algorithm>

#include "engine/Display.h"
#include "engine/ImageFile.h"
#include "engine/Ticker.h"
#include "view/BaseItem.h"
#include "widget/ViewStack.h"

namespace {

constexpr Size kDoors{1280, 720};
constexpr float kClosing = 0.25f, kOpening = 0.35f;

class SceneTransition : public BaseItem {
 public:
  SceneTransition() : BaseItem("view/common/SceneTransition") {
    const Rect screen = Display::get().screen();
    setScale(std::max({1.f, screen.width / kDoors.width, screen.height / kDoors.height}));
    setPosition(
        {screen.x + (screen.width - kDoors.width * scale().x) / 2, screen.y + screen.height / 2});
    setZ(1);  // over the toasts
  }

  void change(std::function<void()> open) {
    open_ = std::move(open);  // the latest call wins
    if (closing_) return;
    closing_ = true;
    moving_ = ticker().animate(
        kClosing, [this, from = apart_](float t) { part(from * (1 - easeOut(t))); },
        [this] { changeBehind(); });
  }

  bool isShut() const { return apart_ == 0; }

  void reveal() {
    if (closing_) return;
    part(0);
    openUp();
  }

 private:
  void part(float apart) {
    apart_ = apart;
    const float distance = apart * (kDoors.height / 2 + 10);
    layout().find("door1").setPosition({kDoors.width / 2, distance});
    layout().find("door2").setPosition({kDoors.width / 2, -distance});
  }

  void changeBehind() {
    while (open_) {  // the new scene may lead on at once
      views().closeAll();
      std::exchange(open_, nullptr)();
    }
    closing_ = false;
    openUp();
  }

  // The first frame of a new scene takes long, and its pictures may have to come over a line. The
  // doors wait for both, though not for a line that is dead.
  void openUp(float patience = 4) {
    constexpr float kFrame = 0.05f;
    moving_ = ticker().after(kFrame, [this, patience] {
      if (imagesAreComing() && patience > 0) return openUp(patience - kFrame);
      moving_ = ticker().animate(
          kOpening, [this](float t) { part(easeInOut(t)); }, [this] { remove(); });
    });
  }

  std::function<void()> open_;
  Subscription moving_;
  bool closing_ = false;
  float apart_ = 1;  // how far the doors are open
};

// Null while no scene changes.
SceneTransition* hangingCurtain() {
  return dynamic_cast<SceneTransition*>(views().notices().lookFor("SceneTransition"));
}

SceneTransition& curtain() {
  SceneTransition* hanging = hangingCurtain();
  return hanging ? *hanging : views().notices().make<SceneTransition>();
}

}  // namespace

void changeScene(std::function<void()> open) {
  curtain().change(std::move(open));
}

void revealScene() {
  curtain().reveal();
}

bool sceneIsHidden() {
  const SceneTransition* hanging = hangingCurtain();
  return hanging && hanging->isShut();
}
