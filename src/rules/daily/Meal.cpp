#include "rules/daily/Meal.h"

#include <iterator>

#include "rules/TimedEvent.h"

namespace {
// Always open, and found in the list of events.
const TimedEvent meals{"kitchen"};
}  // namespace

std::optional<Meal> mealAt(Time now) {
  const int hour = hourOf(now);
  for (size_t i = 0; i < std::size(mealHours); ++i) {
    if (hour < mealHours[i].from || hour >= mealHours[i].to) continue;
    return Meal{.number = dayOf(now) * int64_t(std::size(mealHours)) + int64_t(i),
                .pool = int(i) + 1};
  }
  return std::nullopt;
}

Time nextMealAfter(Time now) {
  const Time today = startOfDay(dayOf(now));
  for (const MealHours& meal : mealHours) {
    if (today + hours(meal.from) > now) return today + hours(meal.from);
  }
  return today + hours(24 + mealHours[0].from);
}

std::optional<Refusal> whyNotEat(const Player& player, Time now) {
  const auto& kitchen = player.get<Kitchen>();
  if (kitchen.pool) return potsWait;
  const auto meal = mealAt(now);
  if (!meal) return kitchenClosed;
  return meal->number == kitchen.eaten ? std::optional(mealEaten) : std::nullopt;
}
