#include "model/GarageModel.h"

#include <algorithm>

#include "manager/Game.h"
#include "rules/Holdings.h"
#include "rules/TankStrength.h"

std::vector<TankId> fieldedTanks() {
  std::vector<TankId> tanks;
  for (const TankId tank : user().get<Garage>().formation) {
    if (tank != TankId{}) tanks.push_back(tank);
  }
  return tanks;
}

std::vector<TankId> reserveTanks(const Places& places) {
  std::vector<std::pair<int64_t, TankId>> byPower;
  for (const auto& [tank, state] : user().get<Garage>().tanks) {
    if (std::find(places.begin(), places.end(), tank) != places.end()) continue;
    byPower.emplace_back(-fightPower(attributesOf(tables(), user().player(), tank, state)), tank);
  }
  std::sort(byPower.begin(), byPower.end());
  std::vector<TankId> tanks;
  for (const auto& [power, tank] : byPower) tanks.push_back(tank);
  return tanks;
}
