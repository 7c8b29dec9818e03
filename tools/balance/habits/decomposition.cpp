/*
 * Gathers a batch of spare tanks and outclassed equipment, has it decomposed and gathers the next
 * one from what is left. It goes on until the rules refuse a batch or a request fails.
 */
#include "rules/garage/Decomposition.h"

#include <algorithm>
#include <array>

#include "rules/EquipKind.h"
#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

// Spare tanks, and equipment that is worse than what every tank of the formation wears.
Scrap scrapOf(const Life& life) {
  Scrap scrap;
  for (const auto& [id, tank] : life.player().get<Garage>().tanks) {
    // Limited by the room left in the batch: with 5 spare and room for 3, 3 go in. Tanks are
    // gathered before equipment and so take the room first.
    const int copies = std::min(tank.spare, Scrap::most - scrap.count());
    if (copies > 0) scrap.spares[id] = copies;
  }
  const auto fights = [&](TankId tank) {
    const auto& formation = life.player().get<Garage>().formation;
    return tank != TankId{} &&
           std::find(formation.begin(), formation.end(), tank) != formation.end();
  };
  const auto& kinds = life.tables().of<EquipKind>();
  std::array<std::vector<int64_t>, 5> worn;  // by part
  const auto& pieces = life.player().get<Armoury>().pieces;
  for (const auto& [id, piece] : pieces) {
    const EquipKind& kind = kinds.at(piece.kind);
    if (fights(piece.tank)) worn[static_cast<size_t>(kind.part)].push_back(kind.initial);
  }
  for (const auto& [id, piece] : pieces) {
    const EquipKind& kind = kinds.at(piece.kind);
    const auto& others = worn[static_cast<size_t>(kind.part)];
    // Six worn pieces of a part mean that a full formation has it; with fewer, all free ones are
    // kept for the tanks that lack it. An equal kind goes too: if the worst worn has 40, a free 40
    // is scrapped and a 41 stays.
    if (piece.tank == TankId{} && others.size() >= 6 && scrap.count() < Scrap::most &&
        kind.initial <= *std::min_element(others.begin(), others.end())) {
      scrap.equipment.insert(id);
    }
  }
  return scrap;
}

void decompose(Life& life) {
  for (Scrap scrap = scrapOf(life); !whyNotDecompose(life.tables(), life.player(), scrap);
       scrap = scrapOf(life)) {
    if (!life.request("decompose.run", {{"scrap", scrap}})) return;
  }
}

const Habit decomposition{"decomposition", When::Strengthen, decompose};

}  // namespace
