/*
 * Reads equipment, suits and strengthening levels from their table rows, and gives each part its
 * name and the attribute it raises. Parts count from 1, which the name list and the suit's pieces
 * each allow for in their own way.
 */
#include "rules/EquipKind.h"

#include "rules/data/Record.h"

template class Table<EquipKind>;

const char* nameOf(EquipPartType part) {
  // The empty name fills index 0, as the gun is 1; at() throws for a number beyond the engine's 4.
  static constexpr std::array names = {"", "火炮", "炮弹", "装甲", "发动机"};
  return names.at(static_cast<size_t>(part));
}

AttributeType attributeOf(EquipPartType part) {
  switch (part) {
    case EquipPartType::Armour:
      return AttributeType::Defence;
    case EquipPartType::Engine:
      return AttributeType::Hp;
    default:
      // Guns and shells end here.
      return AttributeType::Attack;
  }
}

EquipKind EquipKind::read(const Record& r) {
  return {.id = r.id<EquipId>(),
          .name = r.text("name"),
          .part = r.integer<EquipPartType>("type"),
          .quality = r.integer<QualityType>("quality"),
          .initial = r.integer<int64_t>("initial"),
          .price = r.integer<int64_t>("price"),
          .suit = r.integer<SuitId>("suit_id"),
          .description = r.text("desc")};
}

EquipSuit EquipSuit::read(const Record& r) {
  // Pairs of columns for each suit level: the third has six, from "type_3_1" to "type_3_6".
  constexpr std::array bonusCounts = {2, 2, 6};
  EquipSuit suit{.id = r.id<SuitId>(), .pieces = {}, .bonuses = {}};
  for (int part = 1; part <= 4; ++part) {
    // "equip_id1" goes to index 0, the gun's.
    suit.pieces[part - 1] = r.integer<EquipId>("equip_id" + std::to_string(part));
  }
  for (int level = 1; level <= 3; ++level) {
    for (int i = 1; i <= bonusCounts[level - 1]; ++i) {
      const std::string place = "_" + std::to_string(level) + "_" + std::to_string(i);
      const auto type = r.integer<AttributeType>("type" + place);
      // An unused place is skipped, so a level may hold fewer bonuses than it has columns.
      if (type == AttributeType::None) continue;
      suit.bonuses[level - 1].push_back({type, r.integer<int64_t>("param" + place)});
    }
  }
  return suit;
}

EquipLevel EquipLevel::read(const Record& r) {
  return {.id = r.id(), .base = r.integer<int64_t>("base"), .criticalRate = r.integer("crit_rate")};
}
