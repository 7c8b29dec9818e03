#include "widget/Repeater.h"

#include <algorithm>

#include "engine/Ticker.h"
#include "manager/Game.h"
#include "rules/Expense.h"
#include "utils/AwardUtils.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

constexpr float kBeat = 0.15f;  // seconds
constexpr int kBeatsOfTap = 4;  // a longer touch acts before it ends
constexpr int kBeatsToRepeat = 8;
constexpr int kTapsToHint = 3;
constexpr float kTold = 0.5f;  // once the button's own success has been told

bool isKnown = false;  // that buttons can be held

// As much as players are asked about, or half of their silver. Cards only train tanks, and a reform
// brings tens of thousands of them.
bool hasSpentMuch(AwardList spent, int64_t diamondsBefore) {
  std::erase_if(spent, [](const auto& part) { return part.type == AwardType::TankExpCard; });
  return isLarge(spent, user().commander().level, diamondsBefore) ||
         std::ranges::any_of(spent, [](const AwardEntry& part) {
           return part.type == AwardType::Silver && part.num > user().amount(part.type);
         });
}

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
  finish("，再按可继续");
}

void Repeater::finish(const std::string& hint) {
  const bool hasRepeated = acting_ == this && beats_ >= kBeatsToRepeat;
  end();
  if (!hasRepeated) return;
  telling_ = ticker().after(kTold, [hint, before = before_] {  // the last answer is still to come
    const AwardList spent = spentSince(before);
    if (!spent.empty()) toast("连续操作，花费" + inWords(spent) + hint);
  });
}

void Repeater::end() {
  running_ = refused_ = covered_ = {};
  if (acting_ == this) acting_ = nullptr;
}

AwardList Repeater::spentSince(const Purse& before) {
  AwardList spent;
  for (const auto& [type, amount] : before) {
    const int64_t less = amount - user().amount(type);
    if (less > 0) spent.push_back({less, type});
  }
  return spent;
}

bool Repeater::isRepeating() {
  return acting_ && acting_->beats_ > kBeatsOfTap;
}

void Repeater::follow(const Touch& touch) {
  if (touch.phase == Touch::Phase::Moved && touch.inside) return;
  finish();
  if (touch.phase != Touch::Phase::Began) return;
  beats_ = 0;
  before_ = user().commander().resources;
  refused_ = requests().onRefusal([this](Refusal) { finish(); });
  covered_ = views().onTopChange([this] { finish(); });
  running_ = ticker().every(kBeat, [this] {
    if (++beats_ != kBeatsOfTap && beats_ < kBeatsToRepeat) return;
    if (hasSpentMuch(spentSince(before_), before_[AwardType::Diamond])) return stop();
    acting_ = this;
    isKnown = true;
    act_();
  });
}
