#include "widget/ServiceLoading.h"

#include <cmath>

#include "engine/Button.h"
#include "engine/Display.h"
#include "engine/Ticker.h"
#include "view/BaseItem.h"
#include "widget/ViewStack.h"

namespace {

constexpr float kPatience = 0.4f;  // most answers come sooner, and nothing flickers
constexpr float kLongest = 15;     // until there is a way out

}  // namespace

class ServiceLoading::Overlay : public BaseItem {
 public:
  Overlay() : BaseItem("widget/ServiceLoading") {
    container().setVisible(false);
    fit();
  }
  Node& container() { return layout().find("container"); }
  void fit() {
    const Rect screen = Display::get().screen();
    layout().setPosition({screen.x, screen.y});
    layout().setSize({screen.width, screen.height});
    layout().layOut();
    // The design stretches it in width only.
    touchArea().setSize({screen.width, screen.height});
    touchArea().setPosition({screen.width / 2, screen.height / 2});
  }
  void block(bool touches) { touchArea().setTouchable(touches); }
  void offer(std::function<void()> leave) {
    Node& wayOut = layout().add(createLayout("widget/WayOut").root);
    const Size size = layout().size();
    wayOut.setPosition({size.width / 2, size.height / 2});
    wayOut.find<Button>("leaveBtn").onClick(std::move(leave));
  }
  void turn(float seconds) {
    time_ += seconds;
    layout().find("Loading").setRotation(std::fmod(time_ * 180, 360.f));
    layout().find<Text>("txt").setText(std::string(1 + size_t(time_ * 2) % 3, '.'));
  }

 private:
  Widget& touchArea() { return layout().find<Widget>("Bg"); }

  float time_ = 0;
};

ServiceLoading::~ServiceLoading() {
  uncover();
}

void ServiceLoading::follow(int awaited, bool lacksPictures) {
  if (awaited == 0 && !lacksPictures)
    uncover();
  else if (awaited > awaited_ || (lacksPictures && !lacksPictures_))
    cover();
  if (overlay_) overlay_->block(awaited > 0);
  awaited_ = awaited;
  lacksPictures_ = lacksPictures;
}

void ServiceLoading::cover() {
  if (overlay_) return;
  auto& overlay = views().notices().make<Overlay>();
  overlay_ = &overlay;
  late_ = ticker().every(kLongest, [this, &overlay] {
    overlay.offer([this] {
      uncover();
      leave_();
    });
    late_.end();
  });
  resized_ = Display::get().resized.listen([&overlay] { overlay.fit(); });
  showing_ = ticker().every(kPatience, [this, &overlay] {
    overlay.container().setVisible(true);
    turning_ = ticker().everyFrame([&overlay](float seconds) { overlay.turn(seconds); });
    showing_.end();
  });
}

void ServiceLoading::uncover() {
  late_.end();
  if (!overlay_) return;
  showing_.end();
  turning_.end();
  resized_.end();
  overlay_->remove();
  overlay_ = nullptr;
}
