#include "rules/garage/Decomposition.h"

#include <algorithm>

#include "rules/TankModel.h"
#include "rules/TextValues.h"
#include "rules/Unlocks.h"
#include "rules/data/Tables.h"
#include "rules/garage/Advancement.h"
#include "rules/garage/Alloy.h"
#include "rules/garage/Embattle.h"
#include "rules/garage/Equipment.h"
#include "rules/garage/Training.h"

namespace {

// Low enough that strengthening with luck and decomposing never gains silver.
constexpr int64_t silverBack = 70;  // per cent

const TextValue scrapText{"scrap_at_once", Scrap::most};

AwardEntry ironOf(QualityType quality) {
  switch (quality) {
    case QualityType::White:
      return {5, AwardType::BlueIron};
    case QualityType::Green:
      return {10, AwardType::BlueIron};
    case QualityType::Blue:
      return {30, AwardType::BlueIron};
    case QualityType::Purple:
      return {30, AwardType::PurpleIron};
    default:
      return {30, AwardType::OrangeIron};
  }
}

}  // namespace

int Scrap::count() const {
  int64_t count = int64_t(tanks.size() + equipment.size());
  for (const auto& [tank, copies] : spares) count += copies;
  return static_cast<int>(std::min<int64_t>(count, most + 1));
}

bool mayDecompose(const Player& player, TankId tank) {
  const auto& formation = player.get<Garage>().formation;
  return std::find(formation.begin(), formation.end(), tank) == formation.end() &&
         !slotOf(player, tank);
}

std::optional<Refusal> whyNotDecompose(const Tables& tables, const Player& player,
                                       const Scrap& scrap) {
  if (!isOpen(tables, "resolve", player.get<Commander>().level)) return featureClosed;
  const auto& tanks = player.get<Garage>().tanks;
  for (const auto& [tank, copies] : scrap.spares) {
    const auto owned = tanks.find(tank);
    if (owned == tanks.end() || copies < 1 || copies > owned->second.spare) return tankNotOwned;
  }
  for (const TankId tank : scrap.tanks) {
    const auto owned = tanks.find(tank);
    if (owned == tanks.end()) return tankNotOwned;
    if (!mayDecompose(player, tank)) return stillInUse;
    // The copies would be lost with it.
    const auto copies = scrap.spares.find(tank);
    if (owned->second.spare > (copies == scrap.spares.end() ? 0 : copies->second))
      return stillInUse;
  }
  const auto& pieces = player.get<Armoury>().pieces;
  for (const PieceId id : scrap.equipment) {
    const auto piece = pieces.find(id);
    if (piece == pieces.end()) return pieceNotOwned;
    if (piece->second.tank != TankId{}) return stillInUse;
  }
  const int count = scrap.count();
  if (count == 0) return nothingChosen;
  if (count > Scrap::most) return tooManyChosen;
  return std::nullopt;
}

AwardList yieldOf(const Tables& tables, const Player& player, const Scrap& scrap) {
  AwardList sum;
  const auto addIron = [&](TankId tank, int64_t copies) {
    AwardEntry iron = ironOf(tables.of<TankModel>().at(tank).quality);
    iron.num *= copies;
    add(sum, {iron});
  };
  for (const auto& [tank, copies] : scrap.spares) addIron(tank, copies);
  for (const TankId tank : scrap.tanks) {
    addIron(tank, 1);
    for (int level = 1; level <= player.get<Garage>().tanks.at(tank).advance; ++level) {
      const auto& plan = tables.of<AdvancePlan>().at(tank);
      for (const auto& cost : advancePrice(plan, tables.of<AdvanceLevel>().at(level)))
        add(sum, {cost});
    }
  }
  for (const PieceId id : scrap.equipment) {
    const OwnedEquip& piece = player.get<Armoury>().pieces.at(id);
    int64_t silver = 0;
    for (int level = 1; level <= piece.level; ++level)
      silver += tables.of<EquipLevel>().at(level).base;
    add(sum, {{tables.of<EquipKind>().at(piece.kind).price + silver * silverBack / 100,
               AwardType::Silver}});
    for (size_t slot = 0; slot < piece.alloys.size(); ++slot) {
      if (piece.alloys[slot] > 0) add(sum, {{1, alloyOf(slot), piece.alloys[slot]}});
    }
  }
  return sum;
}
