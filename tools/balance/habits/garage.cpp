// Chooses the formation and advances its tanks.
#include <algorithm>

#include "rules/TankModel.h"
#include "rules/garage/Advancement.h"
#include "rules/garage/Embattle.h"
#include "rules/garage/TankStrength.h"
#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"
#include "tools/balance/habits/Team.h"

namespace {

// A tank's own, without what it carries.
int64_t ownPower(const Life& life, TankId tank, const OwnedTank& state) {
  // An empty player stands in for the real one, so that nothing the real one owns adds to the
  // result. The state comes separately, which lets bestTeam ask about a tank that has been changed
  // on paper.
  return fightPower(attributesOf(life.tables(), Player(), tank, state));
}

// The six best; heavy and medium ones in front, guns behind.
std::vector<TankId> bestSix(const Life& life, auto power) {
  std::vector<std::pair<int64_t, TankId>> all;
  for (const auto& [id, state] : life.player().get<Garage>().tanks) {
    // Negative, so that an ascending sort puts the strongest first; with equal power the lower id
    // wins, which keeps the choice steady.
    all.emplace_back(-power(id, state), id);
  }
  std::sort(all.begin(), all.end());
  if (all.size() > 6) all.resize(6);
  // The class number is the index into the table, so its entries must stay in the order of
  // TankClass. A lower value stands further in front.
  const auto place = [&](const auto& entry) {
    static constexpr int places[] = {3, 3, 2, 1, 4, 0};  // by class
    return places[static_cast<int>(life.tables().of<TankModel>().at(entry.second).type)];
  };
  // Stable, so that tanks with the same place value stay in order of power.
  std::stable_sort(all.begin(), all.end(),
                   [&](const auto& a, const auto& b) { return place(a) < place(b); });
  std::vector<TankId> team;
  for (const auto& [power, id] : all) team.push_back(id);
  return team;
}

void keep(Life& life) {
  const auto team =
      bestSix(life, [&](TankId id, const OwnedTank& state) { return ownPower(life, id, state); });
  // With fewer than six tanks the remaining places stay empty.
  TankPlaces places{};
  std::copy(team.begin(), team.end(), places.begin());
  if (places != life.player().get<Garage>().formation && !whyNotEmbattle(life.player(), places)) {
    life.request("garage.embattle", {{"tanks", places}});
  }
  // The formation goes by present strength, but material goes to the team that will be best later,
  // even to tanks that do not fight yet. Each takes all it can before the next has its turn.
  for (const TankId tank : bestTeam(life)) {
    while (!whyNotAdvance(life.tables(), life.player(), tank, life.now())) {
      if (!life.request("tank.advance", {{"tank", tank}})) return;
    }
  }
}

const Habit garage{"garage", When::Strengthen, keep};

}  // namespace

std::vector<TankId> bestTeam(const Life& life) {
  return bestSix(life, [&](TankId id, const OwnedTank& state) {
    // A copy, raised to the highest level the player's own level allows, so that a strong tank
    // with little training is not ranked behind a weaker one that has had more.
    OwnedTank grown = state;
    grown.level = tankLevelCap(life.level());
    return ownPower(life, id, grown);
  });
}
