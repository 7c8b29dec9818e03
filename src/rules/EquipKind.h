#pragma once

#include <array>
#include <string>
#include <vector>

#include "rules/Attributes.h"
#include "rules/Ids.h"
#include "rules/QualityType.h"
#include "rules/data/Table.h"

class Record;
class Tables;

// The parts of a tank that can be equipped, which number its four slots.
enum class EquipPartType : int { Gun = 1, Shell, Armour, Engine };
const char* nameOf(EquipPartType part);
AttributeType attributeOf(EquipPartType part);

// A row of `equip`.
struct EquipKind {
  static constexpr const char* table = "equip";

  EquipId id;
  std::string name;
  EquipPartType part;
  QualityType quality;
  int64_t initial;  // the part's attribute at strengthening level 0
  int64_t price;
  SuitId suit;  // 0 for none
  std::string description;

  // Each level adds more than the one before: level 10 doubles the initial amount, level 100 brings
  // 16 times as much.
  int64_t amountAt(int level) const {
    return initial * (2000 + 200 * level + level * level) / 2000;
  }

  static EquipKind read(const Record& record);
};
extern template class Table<EquipKind>;

// Four pieces, one for each part, that give more when a tank wears them together.
struct EquipSuit {
  static constexpr const char* table = "equip_suit";

  struct Bonus {
    AttributeType type;
    int64_t amount;
  };

  SuitId id;
  std::array<EquipId, 4> pieces;              // in the order of the parts
  std::array<std::vector<Bonus>, 3> bonuses;  // for two, three and four pieces worn

  static EquipSuit read(const Record& record);
};

// A strengthening level, a row of `equip_upgrade`.
struct EquipLevel {
  static constexpr const char* table = "equip_upgrade";

  int id;
  int64_t base;      // silver price of this level
  int criticalRate;  // chance in thousandths of rising two levels at once

  static EquipLevel read(const Record& record);
};
