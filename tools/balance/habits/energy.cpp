#include "rules/Commander.h"
#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

// One purchase a day, by players who have time for more fights.
void buyEnergy(Life& life) {
  const auto& commander = life.player().get<Commander>();
  if (life.style().care == Care::Careless || life.has(AwardType::Energy) > 30) return;
  if (commander.energyBought.today(life.now()) > 0) return;
  if (!whyNotBuyEnergy(life.player(), life.now()) &&
      life.has(AwardType::Diamond) > energyPrice(commander, life.now())) {
    life.request("energy.buy");
  }
}

const Habit energy{"energy", When::Play, buyEnergy};

}  // namespace
