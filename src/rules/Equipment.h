#pragma once

#include <string>

#include "rules/Attributes.h"
#include "rules/Ids.h"
#include "rules/TankModel.h"

class Player;
class Record;
class Tables;

// A tank carries one piece of each part.
enum class EquipPart : int { Gun = 1, Shell, Armour, Engine };

// A kind of equipment, a row of `equip`.
struct EquipModel {
  static constexpr const char* table = "equip";

  EquipId id{};
  std::string name;
  EquipPart part{};
  QualityType quality{};
  int initial = 0;  // what it adds before any strengthening
  int64_t price = 0;
  SuitId suit{};  // 0 for none
  std::string description;

  // Guns and shells raise attack, armour defence, engines hit points. Each level adds more than the
  // one before: level 10 doubles the initial amount, level 100 brings 16 times as much.
  AttributeType attribute() const;
  int64_t amountAt(int level) const;

  static EquipModel read(const Record& record);
};

// What the equipment that a tank carries adds to it.
Attributes equipmentOf(const Tables& tables, const Player& player, TankId tank);
