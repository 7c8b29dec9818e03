/*
 * Improves the slots, uses experience cards, reforms tanks and at last starts training. The order
 * of tanks comes from `byLevel`, which is asked again for each stage because cards and reforms
 * change the levels.
 */
#include "rules/garage/Training.h"

#include <algorithm>

#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"
#include "tools/balance/habits/Team.h"

namespace {

// Those furthest behind come first.
std::vector<TankId> byLevel(const Life& life) {
  auto team = bestTeam(life);
  const auto& tanks = life.player().get<Garage>().tanks;
  // A stable sort, so tanks of equal level stay in the order of bestTeam.
  std::stable_sort(team.begin(), team.end(),
                   [&](TankId a, TankId b) { return tanks.at(a).level < tanks.at(b).level; });
  return team;
}

void improveSlots(Life& life) {
  const int open = static_cast<int>(life.player().get<TrainingGround>().slots.size());
  if (open < mostSlots && !whyNotOpenSlot(life.player(), open, life.now())) {
    // The rules count slots from 0 and requests from 1: with 3 open, the check gets 3 and the
    // request 4.
    life.request("training.open_slot", {{"slot", open + 1}});
  }
  for (int slot = 0; slot < open; ++slot) {
    if (!whyNotUpgradeSlot(life.player(), slot, life.now())) {
      life.request("training.upgrade_slot", {{"slot", slot + 1}});
    }
  }
}

void useCards(Life& life) {
  for (bool used = true; used;) {
    used = false;
    // After one batch the order is worked out anew, since another tank may now be furthest behind.
    // A pass that uses nothing ends the loop.
    for (const TankId tank : byLevel(life)) {
      for (auto cards = cardBatches.rbegin(); cards != cardBatches.rend() && !used; ++cards) {
        // A batch may take a quarter of the cards at most: 10 needs 40. Single cards are exempt,
        // so the last ones can be used too.
        if (*cards * 4 > life.has(AwardType::TankExpCard) && *cards > 1) continue;
        if (whyNotUseCards(life.player(), tank, *cards, life.now())) continue;
        used = life.request("training.use_cards", {{"tank", tank}, {"cards", *cards}});
      }
      if (used) break;
    }
  }
}

void train(Life& life) {
  improveSlots(life);
  useCards(life);
  if (life.style().care != Care::Careless) {
    for (const TankId tank : byLevel(life)) {
      // A reform starts at level 1 again: the cards must bring the tank most of the way back.
      const OwnedTank& state = life.player().get<Garage>().tanks.at(tank);
      // If cardsFromReform gives 400, at least 100 cards must be in hand.
      if (life.has(AwardType::TankExpCard) * 4 < cardsFromReform(state)) continue;
      if (whyNotReform(life.player(), tank, life.now())) continue;
      if (life.request("training.reform", {{"tank", tank}})) useCards(life);
    }
  }
  // Index 1 here is option 2 in the request, which counts from 1.
  const TrainingOption& day = trainingOptions[1];
  for (const TankId tank : byLevel(life)) {
    if (!whyNotTrain(life.player(), tank, day, life.now())) {
      life.request("training.start", {{"tank", tank}, {"option", 2}});
    }
  }
}

const Habit training{"training", When::Strengthen, train};

}  // namespace
