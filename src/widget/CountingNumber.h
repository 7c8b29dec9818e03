#pragma once

#include <cstdint>
#include <optional>

#include "engine/Text.h"
#include "engine/Ticker.h"

// An amount that counts up or down to its new value. The first one is there at once.
class CountingNumber {
 public:
  explicit CountingNumber(Text& text) : text_(text) {}

  void show(int64_t amount);

 private:
  void write(int64_t amount);

  Text& text_;
  std::optional<int64_t> shown_;
  int64_t target_ = 0;
  Subscription counting_;
};
