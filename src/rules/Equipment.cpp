/*
 * Works out what a tank gains from its equipment: equipmentOf goes through the player's pieces,
 * looks up the model of each one that the tank carries, and adds its amount at its level to the
 * attribute of its part.
 */
#include "rules/Equipment.h"

#include "rules/Holdings.h"
#include "rules/Tables.h"

AttributeType EquipModel::attribute() const {
  switch (part) {
    case EquipPart::Gun:
    case EquipPart::Shell:
      return AttributeType::Attack;
    case EquipPart::Armour:
      return AttributeType::Defence;
    case EquipPart::Engine:
      return AttributeType::Hp;
  }
  return AttributeType::None;
}

int64_t EquipModel::amountAt(int level) const {
  // Widened before multiplying, and divided last so that it rounds just once: an initial 100 at
  // level 10 gives 100 * 4100 / 2000 = 205.
  return int64_t{initial} * (2000 + 200 * level + level * level) / 2000;
}

EquipModel EquipModel::read(const Record& r) {
  return {.id = r.id<EquipId>(),
          .name = r.text("name"),
          .part = r.integer<EquipPart>("type"),
          .quality = r.integer<QualityType>("quality"),
          .initial = r.integer("initial"),
          .price = r.integer<int64_t>("price"),
          .suit = r.integer<SuitId>("suit_id"),
          .description = r.text("desc")};
}

Attributes equipmentOf(const Tables& tables, const Player& player, TankId tank) {
  Attributes bonus;
  for (const auto& [piece, equip] : player.get<Armoury>().pieces) {
    if (equip.tank != tank) continue;
    const EquipModel& model = tables.of<EquipModel>().at(equip.kind);
    // Added, not set, since gun and shell both raise attack.
    bonus[model.attribute()] += model.amountAt(equip.level);
  }
  return bonus;
}
