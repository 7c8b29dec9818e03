#include "widget/Amount.h"

#include "engine/Ticker.h"
#include "utils/NumberText.h"

namespace {

using Format = std::string (*)(int64_t);

class Counter : public Node {
 public:
  Counter(Text& text, Format format, std::string words, int64_t amount)
      : Node("counter"), text_(text), format_(format), words_(std::move(words)), target_(amount) {
    write(amount);
  }

  void countTo(int64_t amount) {
    if (amount == target_) return;
    target_ = amount;
    counting_ = ticker().animate(
        0.6f,
        [this, from = shown_](float t) {
          write(t < 1 ? from + int64_t(double(target_ - from) * easeOut(t)) : target_);
        },
        [this] { counting_.end(); });
  }

 private:
  void write(int64_t amount) {
    shown_ = amount;
    text_.setText(words_ + format_(amount));
  }

  Text& text_;
  const Format format_;
  std::string words_;
  int64_t target_, shown_ = 0;
  Subscription counting_;
};

void show(Text& text, Format format, int64_t amount, std::string words) {
  if (Node* counter = text.lookFor("counter"))
    static_cast<Counter*>(counter)->countTo(amount);
  else
    text.make<Counter>(text, format, std::move(words), amount);
}

}  // namespace

void showAmount(Text& text, int64_t amount, std::string words) {
  show(text, shortNumber, amount, std::move(words));
}

void showWhole(Text& text, int64_t amount, float width, std::string words) {
  text.setBox({});  // it would wrap them
  text.setMaxWidth(width);
  show(
      text, [](int64_t number) { return std::to_string(number); }, amount, std::move(words));
}
