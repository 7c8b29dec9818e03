#include "view/battle/WhiteTank.h"

#include <algorithm>

namespace {

constexpr TankId kWhiteTank{58};

}  // namespace

bool hasWhiteTank(const FightRecord& fight) {
  return fight.type == BattleType::Campaign &&
         std::ranges::any_of(fight.defender.formation, [](const auto& fighter) {
           return fighter && fighter->tank == kWhiteTank;
         });
}

bool withdraws(const FightRecord& fight, const Fighter& enemy) {
  return fight.type == BattleType::Campaign && enemy.tank == kWhiteTank && fight.place != "28-15" &&
         fight.place != "66-15";
}
