#include "rules/event/GunnerTraining.h"

#include <algorithm>

#include "rules/data/Tables.h"

const TimedEvent gunnerTraining{"gunner_train"};

GunnerPrize GunnerPrize::read(const Record& r) {
  return {.id = r.id(),
          .lowest = r.integer("level_min"),
          .highest = r.integer("level_max"),
          .location = r.integer("location"),
          .award = r.awards("award")};
}

std::vector<const GunnerPrize*> gunnerPrizes(const Tables& tables, int level) {
  const auto& prizes = tables.of<GunnerPrize>();
  int last = 0;
  for (const GunnerPrize& prize : prizes) last = std::max(last, prize.highest);
  level = std::min(level, last);
  std::vector<const GunnerPrize*> own;
  for (const GunnerPrize& prize : prizes) {
    if (level >= prize.lowest && level <= prize.highest) own.push_back(&prize);
  }
  return own;
}

int64_t priceOfShot(const GunnerShots& shots, Time now) {
  return shots.fired.today(now) < freeShots ? 0 : shotPrice;
}
