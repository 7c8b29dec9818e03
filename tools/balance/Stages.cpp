#include "tools/balance/Stages.h"

#include <algorithm>
#include <cstdio>

#include "rules/campaign/Chapter.h"
#include "rules/campaign/Checkpoint.h"
#include "rules/campaign/Scene.h"
#include "rules/garage/ModelPlayer.h"
#include "rules/garage/TankStrength.h"

namespace {

constexpr int kFights = 100;

// A stage of another battle mode.
struct Stage {
  int id = 0;
  int level = 0;
  EnemySlots enemies{};
  static Stage read(const Record& record) {
    // The paratroopers have a name of their own for it.
    const auto level = record.findInteger("level");
    return {record.id(), level ? *level : record.integer("checkpoint_level"),
            readEnemySlots(record)};
  }
};

double winRate(const Tables& tables, const Formation& enemy, const Formation& own) {
  int won = 0;
  for (uint64_t seed = 0; seed < kFights; ++seed) {
    won += fight(tables, own, enemy, seed).winner == Side::Attacker;
  }
  return double(won) / kFights;
}

double winRate(const Tables& tables, const Checkpoint& stage, const Formation& own) {
  return winRate(tables, formationOf(tables.of<Monster>(), stage.enemies), own);
}

double winRate(const Tables& tables, const Checkpoint& stage, Care care) {
  return winRate(tables, stage, modelFormation(tables, stage.level, care));
}

void printRates(const Tables& tables, SceneId scene, Care care) {
  double sum = 0, hardest = 1;
  const auto& stages = checkpointsOf(tables, scene);
  for (const Checkpoint& stage : stages) {
    const double rate = winRate(tables, stage, care);
    sum += rate;
    hardest = std::min(hardest, rate);
  }
  std::printf("  %4.0f%% %4.0f%%", 100 * sum / stages.size(), 100 * hardest);
}

void printScene(const Tables& tables, const Scene& scene) {
  const Checkpoint& last = checkpointsOf(tables, scene.id).rows().back();
  const Formation own = modelFormation(tables, last.level, Care::Steady);
  const Formation enemy = formationOf(tables.of<Monster>(), last.enemies);
  std::printf("%5d %5d %10ld %10ld", static_cast<int>(scene.id), last.level,
              static_cast<long>(fightPower(own)), static_cast<long>(fightPower(enemy)));
  for (const Care care : {Care::Careless, Care::Steady, Care::Thorough}) {
    printRates(tables, scene.id, care);
  }
  std::printf("\n");
}

}  // namespace

void printStages(const Tables& tables) {
  for (const Chapter& chapter : tables.of<Chapter>()) {
    std::printf("\nChapter %d %s\n%5s %5s %10s %10s  %11s  %11s  %11s\n",
                static_cast<int>(chapter.id), chapter.name.c_str(), "scene", "level", "own power",
                "enemy's", "careless", "steady", "thorough");
    for (const Scene& scene : scenesOf(tables, chapter.id)) printScene(tables, scene);
  }
}

bool checkStages(const Tables& tables) {
  bool sound = true;
  for (const Checkpoint& stage : tables.of<Checkpoint>()) {
    const bool isFirstChapter = tables.of<Scene>().at(stage.scene).chapter == ChapterId{1};
    const double rate =
        isFirstChapter
            ? winRate(tables, stage, modelFormation(tables, stage.level, Care::Steady, firstTanks))
            : winRate(tables, stage, Care::Thorough);
    if (rate >= .8) continue;
    std::printf("%s is won in only %.0f%%\n", stage.number().c_str(), 100 * rate);
    sound = false;
  }
  return sound;
}

void printStages(const Tables& tables, const std::string& table) {
  const auto& units = tables.of<Monster>(table.substr(0, table.rfind('_')) + "_monster");
  std::printf("%5s %5s %10s %10s %9s %9s %9s\n", "stage", "level", "own power", "enemy's",
              "careless", "steady", "thorough");
  for (const Stage& stage : tables.of<Stage>(table)) {
    const Formation enemy = formationOf(units, stage.enemies);
    const auto own = [&](Care care) { return modelFormation(tables, stage.level, care); };
    std::printf("%5d %5d %10ld %10ld", stage.id, stage.level,
                static_cast<long>(fightPower(own(Care::Steady))),
                static_cast<long>(fightPower(enemy)));
    for (const Care care : {Care::Careless, Care::Steady, Care::Thorough}) {
      std::printf(" %8.0f%%", 100 * winRate(tables, enemy, own(care)));
    }
    std::printf("\n");
  }
}
