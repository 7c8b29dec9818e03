/*
 * Keeps one mission running: claims it when its time is up, may buy intelligence for it, and
 * accepts a new one when none runs.
 */
#include "rules/garage/Missions.h"

#include <algorithm>

#include "rules/Commander.h"
#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

int64_t diamondsOf(Life& life, int mission) {
  return life.tables().of<Mission>().at(mission).diamonds;
}

// Not for what is scarce.
void buyIntelligence(Life& life) {
  const auto& state = life.player().get<MissionState>();
  if (!state.running || state.hasBought || life.style().care == Care::Careless) return;
  const AwardEntry price = life.tables().of<IntelligencePrice>().at(state.intelligence).price;
  if (price.type == AwardType::Diamond || price.type == AwardType::OrangeIron) return;
  // At least half must remain: a price of 300 needs 600 in hand.
  if (life.has(price.type) >= 2 * price.num) life.request("offer_reward.buy_intelligence");
}

// The one that pays most.
void run(Life& life) {
  // Held by reference, because the tests after the claim rely on seeing the state it leaves
  // behind.
  const auto& state = life.player().get<MissionState>();
  if (state.running && life.now() >= state.end) life.request("offer_reward.claim");
  buyIntelligence(life);
  if (state.running || state.offered.empty()) return;
  // The list is not empty here, so there is an element to read; on a tie the first offer wins.
  const int best = *std::max_element(
      state.offered.begin(), state.offered.end(),
      [&](int one, int other) { return diamondsOf(life, one) < diamondsOf(life, other); });
  life.request("offer_reward.accept", {{"mission", best}});
}

const Habit missions{"missions", When::Gather, run};
}  // namespace
