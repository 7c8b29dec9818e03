#include "model/GarageModel.h"

#include <algorithm>

#include "manager/Game.h"
#include "rules/Holdings.h"
#include "rules/TankModel.h"
#include "rules/garage/Advancement.h"
#include "rules/garage/Crew.h"
#include "rules/garage/Equipment.h"
#include "rules/garage/Newcomer.h"
#include "rules/garage/TankStrength.h"

std::string nameOf(TankId tank) {
  return tables().of<TankModel>().at(tank).name;
}

int64_t powerOf(TankId tank) {
  return fightPower(attributesOf(tables(), user().player(), tank));
}

int64_t powerInstead(TankId tank, TankId other) {
  const Player& player = user().player();
  const OwnedTank& state = player.get<Garage>().tanks.at(tank);
  return fightPower(attributesWith(tables(), player, tank, state, other));
}

bool canAdvance(TankId tank) {
  return !whyNotAdvance(tables(), user().player(), tank, user().now());
}

bool canCarryBetter(TankId tank) {
  const Player& player = user().player();
  return bestOutfit(tables(), player, tank) != outfitOf(tables(), player, tank);
}

bool canSeatBetter(TankId tank) {
  const Player& player = user().player();
  return bestCrew(tables(), player, tank) != crewOf(tables(), player, tank);
}

std::string whereaboutsOf(PieceId piece) {
  const TankId tank = user().get<Armoury>().pieces.at(piece).tank;
  return tank == TankId{} ? "仓库里的" : nameOf(tank) + "上的";
}

TankId tankToReplace() {
  const auto newcomer = findNewcomer(tables(), user().player());
  return newcomer ? newcomer->instead : TankId{};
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

int64_t formationPower() {
  return fightPower(formationOf(tables(), user().player()));
}
