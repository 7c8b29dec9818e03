#include "model/GarageModel.h"

#include <algorithm>

#include "manager/Game.h"
#include "model/RedDotModel.h"
#include "rules/Advancement.h"
#include "rules/Holdings.h"
#include "rules/TankStrength.h"

namespace {

int64_t powerOf(TankId tank) {
  return fightPower(attributesOf(tables(), user().player(), tank));
}

bool aTankCanAdvance() {
  const auto tanks = fieldedTanks();
  return std::any_of(tanks.begin(), tanks.end(), canAdvance);
}

bool aPlaceIsFree() {
  const auto& garage = user().get<Garage>();
  const size_t fielded = fieldedTanks().size();
  return fielded < garage.formation.size() && fielded < garage.tanks.size();
}

bool aBetterTankWaits() {
  const auto fielded = fieldedTanks(), reserves = reserveTanks(user().get<Garage>().formation);
  return !reserves.empty() && std::any_of(fielded.begin(), fielded.end(), [&](TankId tank) {
    return powerOf(tank) < powerOf(reserves.front());
  });
}

const RedDotRule garage{"mv_garage", aTankCanAdvance};
const RedDotRule formation{"mv_embattle", aPlaceIsFree};
const RedDotRule change{"ga_change_Ta", aBetterTankWaits};

}  // namespace

bool canAdvance(TankId tank) {
  return !whyNotAdvance(tables(), user().player(), tank, user().now());
}

std::vector<TankId> fieldedTanks() {
  std::vector<TankId> tanks;
  for (const TankId tank : user().get<Garage>().formation) {
    if (tank != TankId{}) tanks.push_back(tank);
  }
  return tanks;
}

std::vector<TankId> reserveTanks(const TankPlaces& places) {
  std::vector<std::pair<int64_t, TankId>> byPower;
  for (const auto& [tank, state] : user().get<Garage>().tanks) {
    if (std::find(places.begin(), places.end(), tank) != places.end()) continue;
    byPower.emplace_back(-powerOf(tank), tank);
  }
  std::sort(byPower.begin(), byPower.end());
  std::vector<TankId> tanks;
  for (const auto& [power, tank] : byPower) tanks.push_back(tank);
  return tanks;
}

std::vector<TankId> allTanks() {
  std::vector<TankId> tanks = fieldedTanks();
  const auto reserves = reserveTanks(user().get<Garage>().formation);
  tanks.insert(tanks.end(), reserves.begin(), reserves.end());
  return tanks;
}
