#pragma once

#include <vector>

#include "rules/AwardEntry.h"
#include "rules/TimedEvent.h"

// A firing range with eight prizes. One shot a day is free.
struct GunnerPrize {
  static constexpr const char* table = "gunner_train";
  int id = 0;
  int lowest = 1, highest = 0;  // commander levels that get it
  int location = 0;             // place on the range, 1 to 8
  AwardList award;
  static GunnerPrize read(const Record& record);
};

constexpr int freeShots = 1, mostShots = 20;
constexpr int64_t shotPrice = 25;  // diamonds

struct GunnerShots {
  static constexpr const char* section = "gunner_train";
  Period run = 0;
  DailyCount fired;
  void fields(auto& f) { f("run", run), f("fired", fired); }
};

extern const TimedEvent gunnerTraining;

constexpr Refusal tooYoungForTheRange{2988};
constexpr Refusal noShotsLeft{4201};

// The prizes for a commander level. Beyond the last band of levels they stay the same.
std::vector<const GunnerPrize*> gunnerPrizes(const Tables& tables, int level);
int64_t priceOfShot(const GunnerShots& shots, Time now);
std::optional<Refusal> whyNotFire(const Tables& tables, const Player& player, Time now);
