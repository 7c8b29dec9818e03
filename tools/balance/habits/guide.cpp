/*
 * Finishes the guide one step at a time, rereading the step after each request; a refused request
 * stops it.
 */
#include "rules/campaign/Guide.h"

#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

void learn(Life& life) {
  while (life.player().get<Guide>().step != Guide::finished) {
    if (!life.request("guide.finish_step", {{"step", life.player().get<Guide>().step}})) return;
  }
}

const Habit guide{"guide", When::Gather, learn};

}  // namespace
