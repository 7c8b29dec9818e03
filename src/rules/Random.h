#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <stdexcept>
#include <string_view>

// For chances that belong to a name: the same on every machine, unlike std::hash.
inline uint64_t seedFrom(std::string_view name) {
  uint64_t seed = 0;
  for (const char letter : name) seed = seed * 131 + static_cast<unsigned char>(letter);
  return seed;
}

// Random numbers that follow from a seed alone, the same on every machine (splitmix64).
class Random {
 public:
  explicit Random(uint64_t seed) : state_(seed) {}

  uint64_t next() {
    uint64_t z = state_ += 0x9e3779b97f4a7c15;
    z = (z ^ (z >> 30)) * 0xbf58476d1ce4e5b9;
    z = (z ^ (z >> 27)) * 0x94d049bb133111eb;
    return z ^ (z >> 31);
  }

  // Both ends can come out.
  int64_t between(int64_t low, int64_t high) {
    const auto choices = static_cast<uint64_t>(high - low) + 1;
    return low + static_cast<int64_t>(choices ? next() % choices : next());
  }

  bool chance(double probability) {
    return static_cast<double>(next() >> 11) * 0x1p-53 < probability;
  }

  template <class List>
  auto& pick(List& list) {
    if (list.empty()) throw std::logic_error("nothing to draw from");
    return list[static_cast<size_t>(between(0, static_cast<int64_t>(list.size()) - 1))];
  }

  // Draws by weight: a member of the rows (&Row::weight) or a function of one.
  template <class List, class Weight>
  auto& pick(List& list, Weight weight) {
    int64_t total = 0;
    for (const auto& row : list) total += std::invoke(weight, row);
    if (total <= 0) throw std::logic_error("nothing to draw from");
    int64_t left = between(0, total - 1);
    for (auto& row : list) {
      left -= std::invoke(weight, row);
      if (left < 0) return row;
    }
    throw std::logic_error("a weight is negative");
  }

 private:
  uint64_t state_;
};
