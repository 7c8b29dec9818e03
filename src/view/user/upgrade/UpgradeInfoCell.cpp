#include "view/user/upgrade/UpgradeInfoCell.h"

#include <algorithm>

#include "manager/Game.h"
#include "rules/EquipKind.h"

UpgradeInfoCell::UpgradeInfoCell(const Commander& before, const Commander& after, Time now)
    : BaseItem("view/user/upgrade/UpgradeInfoCell") {
  const auto show = [this](const char* old, const char* fresh, const std::string& label,
                           int64_t from, int64_t to) {
    find<Text>(old).setText(label + std::to_string(from));
    find<Text>(fresh).setText(label + std::to_string(to));
  };
  const int from = before.level, to = after.level;
  show("lastLevel", "num_1", "Lv", from, to);
  // What brought the experience may have cost energy: only the levels' own counts here.
  const int64_t energy = energyOf(after, now);
  const int64_t without = std::max<int64_t>(0, energy - energyPerLevel * (to - from));
  show("lastEnergy", "num_2", "体力", without, energy);
  show("lastTankLevel", "num_3", "战车等级上限", tankLevelCap(from), tankLevelCap(to));
  const int lastEquipLevel = tables().of<EquipLevel>().rows().back().id;
  show("lastEquip", "num_4", "装备强化上限", std::min(equipLevelCap(from), lastEquipLevel),
       std::min(equipLevelCap(to), lastEquipLevel));
  show("lastTechnology", "num_5", "科技强化上限", technologyLevelCap(from), technologyLevelCap(to));
}
