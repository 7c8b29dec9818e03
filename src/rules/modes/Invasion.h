#pragma once

#include <optional>
#include <string>

#include "rules/Player.h"
#include "rules/Refusal.h"
#include "rules/Time.h"
#include "rules/battle/Monster.h"

class Random;

// Paratroopers land in waves, a few each day and some minutes apart. A wave stays until it is
// repelled; after a defeat another force takes its place.
struct InvasionWave {
  static constexpr const char* table = "invade_checkpoint";

  int id = 0;
  std::string name;
  int level = 0, lowest = 0, highest = 0;
  int force = 0;  // 1 to 4
  int weight = 0;
  int background = 1;
  int64_t silver = 0, diamonds = 0;
  EnemySlots enemies{};

  static InvasionWave read(const Record& record);
};

constexpr int wavesPerDay = 3;
constexpr Time betweenWaves = minutes(5);
constexpr int extraPerWave = 5;  // diamonds that go into the chest

struct Invasion {
  static constexpr const char* section = "invasion";
  DailyCount repelled;
  int wave = 0;      // the present or the next one; 0 before the first
  Deadline landing;  // when it lands
  int64_t extra = 0;
  DailyCount chests;

  void fields(auto& f) {
    f("repelled", repelled), f("wave", wave), f("landing", landing);
    f("extra", extra), f("chests", chests);
  }
};
extern template struct SectionOf<Invasion>;

inline int wavesLeft(const Player& player, Time now) {
  return wavesPerDay - player.get<Invasion>().repelled.today(now);
}
int drawWave(const Tables& tables, int level, Random& random);

constexpr Refusal noWave{2611};
constexpr Refusal wavesRemain{2612};
constexpr Refusal extraTaken{2613};

std::optional<Refusal> whyNotRepel(const Player& player, Time now);
std::optional<Refusal> whyNotTakeExtra(const Player& player, Time now);
