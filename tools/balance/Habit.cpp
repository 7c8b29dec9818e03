/*
 * Each habit puts a copy of itself into one shared list, sorted by its time in the visit and then
 * by its name.
 */
#include "tools/balance/Habit.h"

#include <tuple>

#include "rules/Registration.h"

namespace {

auto& habits() {
  // Created on first use, so habits that are global objects can register in whatever order their
  // files start.
  static std::vector<Habit> all;
  return all;
}

}  // namespace

Habit::Habit(const char* name, When when, Follow follow)
    : name_(name), when_(when), follow_(follow) {
  const auto turn = [](const Habit& habit) { return std::tie(habit.when_, habit.name_); };
  insertSorted(habits(), *this, turn);
}

const std::vector<Habit>& Habit::all() {
  return habits();
}
