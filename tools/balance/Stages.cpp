#include "tools/balance/Stages.h"

#include <algorithm>
#include <cstdio>

#include "rules/campaign/Chapter.h"
#include "rules/campaign/Checkpoint.h"
#include "rules/campaign/Scene.h"
#include "rules/garage/ModelPlayer.h"
#include "rules/garage/Odds.h"
#include "rules/garage/TankStrength.h"

namespace {

constexpr int kFights = 100, kFightsOfEach = 25;

constexpr int stagesToStronghold = 5;

// Of a hundred first fights so many are won: none is a walkover, and none a wall.
struct Promise {
  Care care;
  double leastOfOrdinary, mostOfOrdinary, leastOfLast, mostOfLast;
};
constexpr Promise promises[] = {{Care::Careless, 60, 99, 20, 90}, {Care::Steady, 70, 99, 35, 90}};
constexpr double tolerance = 8;
constexpr double leastSetbacks = 75;  // of a hundred days of the first week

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

double mean(const auto& lives, auto value) {
  double sum = 0;
  for (const Biography* life : lives) sum += double(value(*life));
  return sum / double(lives.size());
}

// Whether a fight that is lost on this day is won again until the next one ends.
bool hasSetback(const Biography& life, int64_t day) {
  return std::ranges::any_of(life.bouts, [&](const Bout& lost) {
    if (lost.won || dayOf(lost.when) != day) return false;
    return std::ranges::any_of(life.bouts, [&](const Bout& again) {
      return again.won && again.mode == lost.mode && again.enemy == lost.enemy &&
             again.when >= lost.when && dayOf(again.when) <= day + 1;
    });
  });
}

// Of a hundred days of the first week. The first one has the defeat that the guide tells of.
double setbacksOf(const std::vector<const Biography*>& lives) {
  constexpr int first = 2, last = 7;
  return mean(lives, [](const Biography& life) {
    const int64_t begin = dayOf(life.bouts.front().when);
    int setbacks = 0;
    for (int day = first; day <= last; ++day) setbacks += hasSetback(life, begin + day - 1);
    return 100. * setbacks / (last - first + 1);
  });
}

}  // namespace

std::vector<Welcome> welcomesOf(const Tables& tables, std::vector<const Biography*> lives) {
  std::vector<Welcome> all;
  const size_t half = lives.size() / 2;
  for (const Scene& scene : tables.of<Scene>()) {
    const auto& stages = checkpointsOf(tables, scene.id).rows();
    std::erase_if(
        lives, [&](const Biography* life) { return !life->arrivals.contains(stages.back().id); });
    if (lives.size() <= half) break;
    const Checkpoint& first = stages.front();
    const auto enemyOf = [&](const Checkpoint& stage) {
      return formationOf(tables.of<Monster>(), stage.enemies);
    };
    const auto atFirst = [&](auto value) {
      return mean(lives, [&](const Biography& life) { return value(life.arrivals.at(first.id)); });
    };
    Welcome welcome{.scene = scene.id,
                    .day = mean(lives,
                                [&](const Biography& life) {
                                  const Time begin = life.arrivals.begin()->second.when;
                                  return double(life.arrivals.at(first.id).when - begin) / days(1);
                                }),
                    .level = atFirst([](const Arrival& arrival) { return arrival.level; }),
                    .own = atFirst([](const Arrival& arrival) { return fightPower(arrival.own); }),
                    .enemy = double(fightPower(enemyOf(first)))};
    double strongholds = 0;
    for (const Checkpoint& stage : stages) {
      const Formation enemy = enemyOf(stage);
      const double odds = mean(lives, [&](const Biography& life) {
        return oddsOf(tables, life.arrivals.at(stage.id).own, enemy, kFightsOfEach);
      });
      if (stage.isFinal) {
        welcome.last = odds;
        continue;
      }
      welcome.ordinary += odds / double(stages.size() - 1);
      if (stage.position % stagesToStronghold == 0) welcome.strongholds += odds, ++strongholds;
    }
    welcome.strongholds /= std::max(1., strongholds);  // the first scene has none
    all.push_back(welcome);
  }
  return all;
}

void printStages(const Tables& tables, const std::vector<const Biography*>& lives) {
  std::printf("\n%s, %zu lives\n%5s %6s %5s %10s %10s %9s %12s %5s\n", lives.front()->style->name,
              lives.size(), "scene", "day", "level", "own power", "enemy's", "ordinary",
              "strongholds", "last");
  for (const Welcome& scene : welcomesOf(tables, lives)) {
    std::printf("%5d %6.1f %5.0f %10.0f %10.0f %8.0f%% %11.0f%% %4.0f%%\n",
                static_cast<int>(scene.scene), scene.day, scene.level, scene.own, scene.enemy,
                scene.ordinary, scene.strongholds, scene.last);
  }
  for (const int day : {3, 7, 14, 30, 90, 180}) {
    if (!lives.front()->points.contains(day)) break;
    std::printf("After %d days they are in scene %.1f.\n", day,
                mean(lives, [day](const Biography& life) { return life.points.at(day).scene; }));
  }
  std::printf("%.0f%% of the first week's days bring a fight that is lost and won again.\n",
              setbacksOf(lives));
}

bool checkWelcomes(const Tables& tables, const std::vector<const Biography*>& lives) {
  const Style& style = *lives.front()->style;
  const auto promise = std::ranges::find(promises, style.care, &Promise::care);
  if (promise == std::end(promises) || style.pays()) return true;
  struct Sum {
    double ordinary = 0, last = 0, scenes = 0;
    void add(const Sum& other) {
      ordinary += other.ordinary, last += other.last, scenes += other.scenes;
    }
  };
  std::map<ChapterId, Sum> chapters;
  for (const Welcome& scene : welcomesOf(tables, lives)) {
    chapters[tables.of<Scene>().at(scene.scene).chapter].add({scene.ordinary, scene.last, 1});
  }
  chapters.erase(ChapterId{1});  // where everybody learns to win
  if (chapters.size() > 1) {     // the last one has only begun: alone it tells little
    const Sum begun = chapters.extract(std::prev(chapters.end())).mapped();
    std::prev(chapters.end())->second.add(begun);
  }
  bool sound = true;
  for (const auto& [chapter, sum] : chapters) {
    const auto check = [&](const char* which, double odds, double least, double most) {
      const double by = std::max(least - odds, odds - most);
      if (by <= 0) return;
      sound &= by <= tolerance;
      std::printf("Of chapter %d's %s stages %.0f%% are won at once, not %.0f to %.0f. (%s%s)\n",
                  static_cast<int>(chapter), which, odds, least, most, style.name,
                  by <= tolerance ? "; tolerated" : "");
    };
    check("ordinary", sum.ordinary / sum.scenes, promise->leastOfOrdinary, promise->mostOfOrdinary);
    check("last", sum.last / sum.scenes, promise->leastOfLast, promise->mostOfLast);
  }
  if (const double setbacks = setbacksOf(lives); setbacks < leastSetbacks) {
    std::printf(
        "Only %.0f%% of the first week's days bring a fight that is lost and won again. (%s)\n",
        setbacks, style.name);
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
      std::printf(" %8.0f%%", oddsOf(tables, own(care), enemy, kFights));
    }
    std::printf("\n");
  }
}

bool checkStages(const Tables& tables) {
  // The first tanks, and a weak one of those that the guide's free draw brings in the first scene.
  constexpr TankLine guidedTanks = {18, 19, 42, 13, 0, 0};
  bool sound = true;
  for (const Checkpoint& stage : tables.of<Checkpoint>()) {
    const Formation enemy = formationOf(tables.of<Monster>(), stage.enemies);
    const auto odds = [&](auto... tanks) {
      return oddsOf(tables, modelFormation(tables, stage.level, Care::Thorough, tanks...), enemy,
                    kFights);
    };
    const bool isFirstChapter = tables.of<Scene>().at(stage.scene).chapter == ChapterId{1};
    const double won = stage.scene == SceneId{1} ? odds(firstTanks)
                       : isFirstChapter          ? odds(guidedTanks)
                                                 : odds();
    if (won >= 80) continue;
    std::printf("%s is won in only %.0f%%\n", stage.number().c_str(), won);
    sound = false;
  }
  return sound;
}
