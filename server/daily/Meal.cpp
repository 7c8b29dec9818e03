#include "rules/daily/Meal.h"

#include "server/Request.h"

namespace {

Outcome eat(Request& request) {
  if (const Outcome no = whyNotEat(request.player(), request.now())) return no;
  request.player().edit<Kitchen>() = {.eaten = request.now(), .pool = mealAt(request.now())->pool};
  request.credit(request.playerId(), {{energyOfMeal, AwardType::Energy, 0}});
  request.announce(Act::AteMeal);
  return done;
}

Outcome open(Request& request) {
  auto& kitchen = request.player().edit<Kitchen>();
  if (!kitchen.pool) return noPotLeft;
  const auto& pots = request.tables().of<PotContent>();
  const auto& content = request.random().pick(
      pots, [&](const PotContent& pot) { return pot.pool == kitchen.pool ? pot.weight : 0; });
  kitchen.pool = 0;
  request.grant(content.award);
  return done;
}

const Feature meals{{"pot.eat", eat}, {"pot.open", open}};

}  // namespace
