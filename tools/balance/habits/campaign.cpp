#include "rules/campaign/Campaign.h"

#include "rules/data/Tables.h"
#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

constexpr int newStage = 40, sweeping = 5;  // seconds

// Fights on until a stage is lost twice, and tries that one again the next day, or once the
// formation has grown.
void advance(Life& life) {
  double& powerWhenLost = life.memory("campaign: power when lost");
  double& dayOfLoss = life.memory("campaign: day of loss");
  const auto today = double(dayOf(life.now()));
  if (today == dayOfLoss && double(life.power()) < powerWhenLost * 1.03) return;
  const auto& stages = life.tables().of<Checkpoint>();
  for (int lost = 0; lost < 2;) {
    const CheckpointId before = life.player().get<CampaignProgress>().cleared;
    const Checkpoint* next = stages.find(CheckpointId{static_cast<int>(before) + 1});
    if (!next || whyNotFight(life.player(), *next, life.now()) || !life.spend(newStage)) return;
    if (!life.fightFor(next->id)) return;
    if (life.player().get<CampaignProgress>().cleared == before) {
      ++lost;
      powerWhenLost = double(life.power());
      dayOfLoss = today;
    }
  }
}

// With the energy that is left: the last final stages, which pay best, then the last stage.
void sweep(Life& life) {
  const auto& rows = life.tables().of<Checkpoint>().rows();
  const auto cleared = static_cast<size_t>(life.player().get<CampaignProgress>().cleared);
  for (size_t i = cleared; i > 0; --i) {
    if (!rows[i - 1].isFinal) continue;
    while (!whyNotSweep(life.player(), rows[i - 1], 1, life.now())) {
      if (!life.spend(sweeping)) return;
      if (!life.request("campaign.sweep", {{"checkpoint", rows[i - 1].id}, {"rounds", 1}})) return;
    }
    if (life.has(AwardType::Energy) < 15) return;
  }
}

void fight(Life& life) {
  advance(life);
  sweep(life);
}

const Habit campaign{"campaign", When::Rest, fight};

}  // namespace
