#include "rules/garage/Newcomer.h"

#include <algorithm>

#include "rules/garage/Equipment.h"
#include "rules/garage/TankStrength.h"
#include "rules/garage/Training.h"

namespace {

constexpr int64_t kWorthIt = 105;  // per cent of the weaker one's power

int64_t powerOf(const Tables& tables, const Player& player, TankId tank) {
  return fightPower(attributesOf(tables, player, tank));
}

// Once it has learned, with the other one's equipment and crew.
int64_t powerInstead(const Tables& tables, const Player& player, TankId tank, TankId other) {
  OwnedTank state = player.get<Garage>().tanks.at(tank);
  gainExp(player, state, cardsToCatchUp(player, tank) * expPerCard);
  return fightPower(attributesWith(tables, player, tank, state, other));
}

bool isBare(const Tables& tables, const Player& player, TankId tank) {
  const Outfit none{};
  return outfitOf(tables, player, tank) == none && bestOutfit(tables, player, tank) != none;
}

}  // namespace

int cardsToCatchUp(const Player& player, TankId id) {
  const auto& [tanks, formation] = player.get<Garage>();
  const OwnedTank& tank = tanks.at(id);
  int highest = tank.level;
  for (const TankId other : formation) {
    if (other != TankId{}) highest = std::max(highest, tanks.at(other).level);
  }
  highest = std::min(highest, levelCapOf(player, tank));
  int64_t exp = tank.level < highest ? -tank.exp : 0;
  for (int level = tank.level; level < highest; ++level) exp += expToNext(level);
  const int64_t cards = (std::max<int64_t>(0, exp) + expPerCard - 1) / expPerCard;
  return int(std::min(cards, amountOf(player, AwardType::TankExpCard, 0, 0)));
}

std::optional<Newcomer> findNewcomer(const Tables& tables, const Player& player) {
  const auto& [tanks, formation] = player.get<Garage>();
  TankId weakest{}, best{};
  int64_t least = 0, most = 0;
  for (const TankId tank : formation) {
    if (tank == TankId{}) continue;
    if (isBare(tables, player, tank)) {
      return Newcomer{.tank = tank, .cards = cardsToCatchUp(player, tank)};
    }
    const int64_t power = powerOf(tables, player, tank);
    if (weakest == TankId{} || power < least) weakest = tank, least = power;
  }
  if (weakest == TankId{}) return std::nullopt;
  for (const auto& [tank, state] : tanks) {
    if (std::ranges::find(formation, tank) != formation.end()) continue;
    const int64_t power = powerInstead(tables, player, tank, weakest);
    if (power > most) best = tank, most = power;
  }
  if (most * 100 <= least * kWorthIt) return std::nullopt;
  return Newcomer{.tank = best, .instead = weakest, .cards = cardsToCatchUp(player, best)};
}
