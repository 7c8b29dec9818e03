#pragma once

#include <optional>

#include "rules/AwardEntry.h"
#include "rules/Player.h"
#include "rules/Refusal.h"
#include "rules/Time.h"
#include "rules/data/Record.h"

// Three times a day the field kitchen serves a meal. A player who eats opens one of five pots.
constexpr int64_t energyOfMeal = 30;
constexpr int potsOfMeal = 5;

struct MealHours {
  int from, to;
};
constexpr MealHours mealHours[] = {{12, 14}, {17, 19}, {20, 23}};

struct Meal {
  int64_t number = 0;  // counts all meals ever served
  int pool = 0;        // a `groupid` of `pot_extract`
};
std::optional<Meal> mealAt(Time now);
Time nextMealAfter(Time now);

struct PotContent {
  static constexpr const char* table = "pot_extract";
  int id = 0;
  int pool = 0;
  int weight = 0;
  AwardList award;
  static PotContent read(const Record& r) {
    return {r.id(), r.integer("groupid"), r.integer("weight"), r.awards("award")};
  }
};

struct Kitchen {
  static constexpr const char* section = "kitchen";
  Time eaten = 0;  // when the last meal was
  int pool = 0;    // of the pots still to be opened; 0 for none
  void fields(auto& f) { f("eaten", eaten), f("pool", pool); }
};

constexpr Refusal kitchenClosed{2702};
constexpr Refusal mealEaten{2703};
constexpr Refusal potsWait{2704};
constexpr Refusal noPotLeft{2705};

std::optional<Refusal> whyNotEat(const Player& player, Time now);
