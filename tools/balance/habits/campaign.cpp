#include "rules/campaign/Campaign.h"

#include "rules/battle/Monster.h"
#include "rules/data/Tables.h"
#include "rules/garage/Odds.h"
#include "rules/garage/TankStrength.h"
#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

constexpr int newStage = 40, sweeping = 5;  // seconds
constexpr double growth = 1.03;             // of the power, that makes another try worthwhile

CheckpointId clearedBy(const Life& life) {
  return life.player().get<CampaignProgress>().cleared;
}

// Careless players grow stronger when a defeat sends them to it, until they have more than `power`
// and would win.
void takeAdvice(Life& life, double power) {
  const auto next = life.arrivals.find(CheckpointId{static_cast<int>(clearedBy(life)) + 1});
  if (next == life.arrivals.end() || !next->second.isBeaten) return;
  if (life.style().care != Care::Careless) return;
  const Tables& tables = life.tables();
  const Formation enemy =
      formationOf(tables.of<Monster>(), tables.of<Checkpoint>().at(next->first).enemies);
  life.strengthen([&] {
    return double(life.power()) >= power &&
           winsMostly(tables, formationOf(tables, life.player()), enemy);
  });
}

// Fights on until a stage is lost twice with the same strength, and tries that one again the next
// day, or once the formation has grown.
void advance(Life& life) {
  double& powerWhenLost = life.memory("campaign: power when lost");
  double& dayOfLoss = life.memory("campaign: day of loss");
  const auto today = double(dayOf(life.now()));
  takeAdvice(life, powerWhenLost * growth);
  if (today == dayOfLoss && double(life.power()) < powerWhenLost * growth) return;
  const auto& stages = life.tables().of<Checkpoint>();
  for (int lost = 0; lost < 2;) {
    const CheckpointId before = clearedBy(life);
    const Checkpoint* next = stages.find(CheckpointId{static_cast<int>(before) + 1});
    if (!next || whyNotFight(life.player(), *next, life.now()) || !life.spend(newStage)) return;
    if (!life.fightFor(next->id)) return;
    if (clearedBy(life) == before) {
      powerWhenLost = double(life.power());
      dayOfLoss = today;
      takeAdvice(life, powerWhenLost * growth);
      lost += double(life.power()) < powerWhenLost * growth;
    }
  }
}

// With the energy that is left: the last final stages, which pay best, then the last stage.
void sweep(Life& life) {
  const auto& rows = life.tables().of<Checkpoint>().rows();
  const auto cleared = static_cast<size_t>(clearedBy(life));
  for (size_t i = cleared; i > 0; --i) {
    if (!rows[i - 1].isFinal) continue;
    while (!whyNotSweep(life.player(), rows[i - 1], 1, life.now())) {
      if (!life.spend(sweeping)) return;
      if (!life.request("campaign.sweep", {{"checkpoint", rows[i - 1].id}, {"rounds", 1}})) return;
    }
    if (life.has(AwardType::Energy) < 15) return;
  }
}

void fightCampaign(Life& life) {
  advance(life);
  sweep(life);
}

const Habit campaign{"campaign", When::Rest, fightCampaign};

}  // namespace
