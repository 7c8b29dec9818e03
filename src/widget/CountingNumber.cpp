#include "widget/CountingNumber.h"

#include "utils/NumberText.h"

void CountingNumber::write(int64_t amount) {
  shown_ = amount;
  text_.setText(shortNumber(amount));
}

void CountingNumber::show(int64_t amount) {
  if (!shown_) write(amount);
  if (amount == (counting_ ? target_ : *shown_)) return;
  target_ = amount;
  counting_ = ticker().animate(
      0.6f,
      [this, from = *shown_](float t) {
        write(t < 1 ? from + int64_t(double(target_ - from) * easeOut(t)) : target_);
      },
      [this] { counting_.end(); });
}
