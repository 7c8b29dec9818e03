#include "widget/Repeater.h"

#include "engine/Ticker.h"
#include "manager/Game.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

constexpr float kBeat = 0.15f;  // seconds
constexpr int kBeatsOfTap = 4;  // a longer touch acts before it ends
constexpr int kBeatsToRepeat = 8;
constexpr int kTapsToHint = 3;
constexpr float kTold = 0.5f;  // once the button's own success has been told

bool isKnown = false;  // that buttons can be held

}  // namespace

Repeater::Repeater(Widget& button, std::function<void()> act) : act_(std::move(act)) {
  button.onTouch([this](const Touch& touch) { follow(touch); });
  button.onClick([this] {
    if (beats_ >= kBeatsOfTap) return;
    if (++taps_ >= kTapsToHint && !isKnown) {
      telling_ = ticker().after(kTold, [] {
        isKnown = true;
        toast("按住按钮，可以连续操作");
      });
      // Where it can't go on, holding the button is no help.
      failing_ = requests().onRefusal([this](Refusal) { telling_.end(); });
    }
    act_();
  });
}

void Repeater::stop() {
  running_ = refused_ = covered_ = {};
  if (acting_ == this) acting_ = nullptr;
}

bool Repeater::isRepeating() {
  return acting_ && acting_->beats_ > kBeatsOfTap;
}

void Repeater::follow(const Touch& touch) {
  if (touch.phase == Touch::Phase::Moved && touch.inside) return;
  stop();
  if (touch.phase != Touch::Phase::Began) return;
  beats_ = 0;
  refused_ = requests().onRefusal([this](Refusal) { stop(); });
  covered_ = views().onTopChange([this] { stop(); });
  running_ = ticker().every(kBeat, [this] {
    if (++beats_ != kBeatsOfTap && beats_ < kBeatsToRepeat) return;
    acting_ = this;
    isKnown = true;
    act_();
  });
}
