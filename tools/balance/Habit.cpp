#include "tools/balance/Habit.h"

#include <algorithm>
#include <tuple>

namespace {

// Habits register before main, in no certain order: this must exist when the first one does.
auto& habits() {
  static std::vector<Habit> all;
  return all;
}

}  // namespace

Habit::Habit(const char* name, When when, Follow follow)
    : name_(name), when_(when), follow_(follow) {
  const auto later = [](const Habit& a, const Habit& b) {
    return std::tie(a.when_, a.name_) < std::tie(b.when_, b.name_);
  };
  habits().insert(std::upper_bound(habits().begin(), habits().end(), *this, later), *this);
}

const std::vector<Habit>& Habit::all() {
  return habits();
}
