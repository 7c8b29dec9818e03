#include "rules/daily/Meal.h"

#include <iterator>

#include "rules/TextValues.h"
#include "rules/TimedEvent.h"

namespace {
// Always open, and found in the list of events.
const TimedEvent meals{"kitchen"};

const TextValue mealTexts[] = {{"meal_energy", energyOfMeal},     {"meals", std::size(mealHours)},
                               {"meal1_from", mealHours[0].from}, {"meal1_to", mealHours[0].to},
                               {"meal2_from", mealHours[1].from}, {"meal2_to", mealHours[1].to},
                               {"meal3_from", mealHours[2].from}, {"meal3_to", mealHours[2].to}};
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
  const auto last = mealAt(kitchen.eaten);
  return last && last->number == meal->number ? std::optional(mealEaten) : std::nullopt;
}
