#include "rules/Missions.h"

#include <algorithm>

#include "rules/Commander.h"
#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

int64_t diamondsOf(Life& life, int mission) {
  return life.tables().of<Mission>().at(mission).diamonds;
}

// The one that pays most.
void run(Life& life) {
  const auto& state = life.player().get<MissionState>();
  if (state.running && life.now() >= state.end) life.request("offer_reward.claim");
  if (state.running || state.offered.empty()) return;
  const int best = *std::max_element(
      state.offered.begin(), state.offered.end(),
      [&](int one, int other) { return diamondsOf(life, one) < diamondsOf(life, other); });
  life.request("offer_reward.accept", {{"mission", best}});
}

const Habit missions{"missions", When::Gather, run};
const Purse exploits{"exploits", 0.1,
                     [](const Player& player) { return player.get<Exploits>().held; }};

}  // namespace
