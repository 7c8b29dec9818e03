#include "rules/daily/Tasks.h"

#include <algorithm>
#include <span>

#include "rules/Commander.h"
#include "rules/Holdings.h"
#include "rules/Tally.h"
#include "rules/TankModel.h"
#include "rules/campaign/Campaign.h"
#include "rules/garage/Equipment.h"

namespace {

struct Counted {
  int type;
  Act act;
};
constexpr Counted dailyActs[] = {{1, Act::LoggedIn},
                                 {2, Act::FoughtCheckpoint},
                                 {3, Act::TrainedRapidly},
                                 {4, Act::ChallengedArena},
                                 {5, Act::StrengthenedEquip},
                                 {6, Act::RecruitedInField},
                                 {7, Act::WonExpedition},
                                 {9, Act::FoughtClassic},
                                 {10, Act::RepelledInvasion},
                                 {11, Act::PlunderedMine},
                                 {12, Act::EscortedLegion},
                                 {13, Act::UpgradedAlloy},
                                 {14, Act::ChallengedSoulRoad},
                                 {15, Act::ChallengedLoneHero}};
constexpr Counted randomActs[] = {
    {1, Act::ResearchedTechnology}, {2, Act::DecomposedTank},      {3, Act::AteMeal},
    {4, Act::FinishedExpedition},   {5, Act::TripledClassicAward}, {6, Act::TrainedRapidly},
    {7, Act::TookSupply},           {8, Act::HarvestedRareMine},   {9, Act::WonArena},
    {10, Act::RecruitedOnLine}};

// Conditions of one-time tasks.
enum class Once : int {
  Tanks = 1,
  PurpleTanks = 2,
  OrangeTanks = 3,
  AnyEquip = 5,  // number of pieces on one tank
  BlueEquip = 6,
  PurpleEquip = 7,
  OrangeEquip = 8,
  AllTanksAtLevel = 10,  // those in the field
  CommanderLevel = 11,
  ScenesCleared = 12,
  ArenaPlace = 13,
  Reforms = 17,
  // Acts that are done once
  Letter = 20,
  MonthCard = 21,
  BunkerDaily = 22,
  SoulRoadDaily = 23,
  Alloy = 24,
};

int64_t tanksOf(const Tables& tables, const Player& player, QualityType least) {
  const auto& tanks = player.get<Garage>().tanks;
  return std::count_if(tanks.begin(), tanks.end(), [&](const auto& tank) {
    return tables.of<TankModel>().at(tank.first).quality >= least;
  });
}

int64_t piecesOnOneTank(const Tables& tables, const Player& player, QualityType least) {
  std::map<TankId, int64_t> pieces;
  int64_t most = 0;
  for (const auto& [id, piece] : player.get<Armoury>().pieces) {
    if (piece.tank == TankId{} || tables.of<EquipKind>().at(piece.kind).quality < least) continue;
    most = std::max(most, ++pieces[piece.tank]);
  }
  return most;
}

// That of the tank in the field which is furthest behind.
int64_t lowestLevel(const Player& player) {
  const auto& garage = player.get<Garage>();
  std::optional<int64_t> lowest;
  for (const TankId tank : garage.formation) {
    if (tank == TankId{}) continue;
    const int64_t level = garage.tanks.at(tank).level;
    lowest = std::min(lowest.value_or(level), level);
  }
  return lowest.value_or(0);
}

int64_t scenesCleared(const Tables& tables, const Player& player) {
  const auto& scenes = tables.of<Scene>();
  return std::count_if(scenes.begin(), scenes.end(), [&](const Scene& scene) {
    return isCleared(tables, player.get<CampaignProgress>(), scene.id);
  });
}

int64_t measure(const Tables& tables, const Player& player, const ChainTask& task) {
  const Tally& tally = tallyOf(player);
  switch (Once(task.type)) {
    case Once::Tanks:
      return tanksOf(tables, player, QualityType::White);
    case Once::PurpleTanks:
      return tanksOf(tables, player, QualityType::Purple);
    case Once::OrangeTanks:
      return tanksOf(tables, player, QualityType::Orange);
    case Once::AnyEquip:
      return piecesOnOneTank(tables, player, QualityType::White);
    case Once::BlueEquip:
      return piecesOnOneTank(tables, player, QualityType::Blue);
    case Once::PurpleEquip:
      return piecesOnOneTank(tables, player, QualityType::Purple);
    case Once::OrangeEquip:
      return piecesOnOneTank(tables, player, QualityType::Orange);
    case Once::AllTanksAtLevel:
      return lowestLevel(player);
    case Once::CommanderLevel:
      return player.get<Commander>().level;
    case Once::ScenesCleared:
      return scenesCleared(tables, player);
    case Once::ArenaPlace: {  // the lower the better
      const int64_t place = tally.best(Act::ReachedArenaPlace);
      return place > 0 && place <= task.goal;
    }
    case Once::Reforms:
      return tally.total(Act::ReformedTank);
    case Once::Letter:
      return tally.total(Act::WroteToService);
    case Once::MonthCard:
      return tally.total(Act::BoughtMonthCard);
    case Once::BunkerDaily:
      return tally.total(Act::ClaimedBunkerDaily);
    case Once::SoulRoadDaily:
      return tally.total(Act::ClaimedSoulRoadDaily);
    case Once::Alloy:
      return tally.total(Act::BoughtAlloy);
  }
  throw DataError("one_times_task has no condition " + std::to_string(task.type));
}

Progress today(const Player& player, const Task& task, std::span<const Counted> kinds, Time now) {
  const auto kind = std::find_if(kinds.begin(), kinds.end(),
                                 [&](const Counted& kind) { return kind.type == task.type; });
  if (kind == kinds.end()) throw DataError("no task counts by " + std::to_string(task.type));
  // A player who sees the task has logged in.
  const int64_t count =
      kind->act == Act::LoggedIn ? 1 : tallyOf(player).today(kind->act, now, taskHour);
  return {std::min(count, task.goal), task.goal};
}

}  // namespace

Task Task::read(const Record& r) {
  return {.id = r.id(),
          .type = r.integer("type"),
          .goal = r.integer<int64_t>("arg"),
          .name = r.text("name"),
          .content = r.text("content"),
          .way = r.integer<ModuleType>("view_id"),
          .picture = "Resources/common/icon/task/" + r.text("img") + ".jpg",
          .exp = r.integer<int64_t>("exp"),
          .award = r.awards("award")};
}

std::vector<const RandomTask*> randomTasksFor(const Tables& tables, int level) {
  std::vector<const RandomTask*> tasks;
  for (const RandomTask& task : tables.of<RandomTask>()) {
    if (task.weight > 0 && level >= task.lowest && level <= task.highest) tasks.push_back(&task);
  }
  return tasks;
}

std::vector<OfferedTask> offeredTasks(const Tables& tables, const Player& player, Time now) {
  std::vector<OfferedTask> offered;
  const auto& state = player.get<TaskState>();
  const int level = player.get<Commander>().level;
  const bool hasBegun = isToday(state.day, now);
  for (const DailyTask& task : tables.of<DailyTask>()) {
    if (level < task.level || (hasBegun && state.dailyPaid.contains(task.id))) continue;
    offered.push_back({TaskFamily::Daily, &task, task.name, today(player, task, dailyActs, now)});
  }
  if (hasBegun) {
    for (const int id : state.random) {
      const Task& task = tables.of<RandomTask>().at(id);
      offered.push_back(
          {TaskFamily::Random, &task, task.name, today(player, task, randomActs, now)});
    }
  }
  for (const TaskChain& chain : tables.of<TaskChain>()) {
    const auto place = state.chains.find(chain.id);
    const int id = place == state.chains.end() ? chain.first : place->second;
    if (level < chain.level || id == 0) continue;
    const ChainTask& task = tables.of<ChainTask>().at(id);
    // A place is reached or not: there is nothing to count.
    const int64_t goal = Once(task.type) == Once::ArenaPlace ? 1 : task.goal;
    const int64_t have = std::min(measure(tables, player, task), goal);
    offered.push_back({TaskFamily::Chain, &task, chain.name, {have, goal}});
  }
  std::stable_partition(offered.begin(), offered.end(),
                        [](const OfferedTask& task) { return task.progress.isReached(); });
  return offered;
}
