// The table from which ModelPlayer.h makes players: what a steady life was like.
#include <algorithm>
#include <cmath>
#include <fstream>
#include <ranges>
#include <stdexcept>

#include "rules/garage/TankStrength.h"
#include "tools/balance/Lives.h"

namespace {

// What all fielded tanks together gain from a source.
int64_t gainFrom(const Tables& tables, const Player& player, const std::string& source) {
  int64_t power = 0;
  for (const TankId tank : player.get<Garage>().formation) {
    if (tank == TankId{}) continue;
    for (const auto& [name, gain] : sourcesOf(tables, player, tank)) {
      if (name == source) power += fightPower(gain);
    }
  }
  return power;
}

// As many steps as bring a model player what they have brought this one.
int stepsTo(const Tables& tables, const Player& player, Standing standing, Standing::Step step) {
  constexpr int most = 5000;
  const std::string source = Standing::sources[step].name;
  const auto gainAfter = [&](int steps) {
    Player model;
    standing.steps[step] = steps;
    becomeModel(tables, model, standing.id, standing);
    return gainFrom(tables, model, source);
  };
  const int64_t gain = std::min(gainFrom(tables, player, source), gainAfter(most));
  const int steps = *std::ranges::lower_bound(std::views::iota(0, most), gain, {}, gainAfter);
  return steps > 0 && gain - gainAfter(steps - 1) < gainAfter(steps) - gain ? steps - 1 : steps;
}

// With the tanks of the first one.
Standing averageAt(const std::vector<Biography>& lives, int level) {
  Standing average = standingAt(lives.front().standings, level);
  average.id = level;
  for (int& steps : average.steps) steps = 0;
  for (const Biography& life : lives) {
    const Standing standing = standingAt(life.standings, level);
    for (size_t step = 0; step < Standing::Count; ++step) {
      average.steps[step] += standing.steps[step];
    }
  }
  for (int& steps : average.steps) {
    steps = static_cast<int>(std::lround(double(steps) / double(lives.size())));
  }
  return average;
}

std::string rowOf(const Standing& standing) {
  std::string row = '"' + std::to_string(standing.id) + "\": {";
  const auto add = [&row](const std::string& column, int value) {
    if (value == 0) return;
    row += (row.back() == '{' ? "\"" : ", \"") + column + "\": " + std::to_string(value);
  };
  for (size_t slot = 0; slot < formationSlots; ++slot) {
    add("tank_id" + std::to_string(slot + 1), standing.tanks[slot]);
  }
  for (size_t step = 0; step < Standing::Count; ++step) {
    add(Standing::sources[step].column, standing.steps[step]);
  }
  return row + '}';
}

}  // namespace

Standing standingOf(const Tables& tables, const Player& player) {
  const Garage& garage = player.get<Garage>();
  Standing standing{.id = player.get<Commander>().level};
  auto& steps = standing.steps;
  int tanks = 0, pieces = 0;
  for (size_t slot = 0; slot < formationSlots; ++slot) {
    const TankId tank = garage.formation[slot];
    if (tank == TankId{}) continue;
    standing.tanks[slot] = static_cast<int>(tank);
    steps[Standing::TankLevel] += garage.tanks.at(tank).level;
    steps[Standing::Reform] += garage.tanks.at(tank).reforms;
    ++tanks;
  }
  for (const auto& [id, piece] : player.get<Armoury>().pieces) {
    if (piece.tank == TankId{} || !std::ranges::count(garage.formation, piece.tank)) continue;
    steps[Standing::EquipLevel] += piece.level;
    ++pieces;
  }
  steps[Standing::TankLevel] /= std::max(1, tanks);
  steps[Standing::EquipLevel] /= std::max(1, pieces);
  for (size_t step = 0; step < Standing::Count; ++step) {
    if (steps[step] == 0) steps[step] = stepsTo(tables, player, standing, Standing::Step(step));
  }
  return standing;
}

void writeModel(const std::vector<Biography>& lives, const std::filesystem::path& table) {
  constexpr int apart = 5;
  int last = lives.front().standings.back().id;
  for (const Biography& life : lives) last = std::min(last, life.standings.back().id);
  std::ofstream file(table);
  file << '{' << rowOf(averageAt(lives, 1));
  for (int level = apart; level <= last; level += apart) {
    file << ",\n " << rowOf(averageAt(lives, level));
  }
  file << "}\n";
  if (!file.flush()) throw std::runtime_error("can't write " + table.string());
}
