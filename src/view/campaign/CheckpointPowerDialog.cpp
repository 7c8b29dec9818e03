#include "view/campaign/CheckpointPowerDialog.h"

#include <algorithm>

#include "manager/Game.h"
#include "rules/TankModel.h"
#include "rules/garage/TankStrength.h"
#include "utils/NumberText.h"
#include "utils/TankPictures.h"
#include "view/template/Parts.h"

CheckpointPowerDialog::CheckpointPowerDialog(const Checkpoint& checkpoint)
    : BaseDialog("view/campaign/CheckpointPowerDialog") {
  const auto& monsters = tables().of<Monster>();
  const Formation own = formationOf(tables(), user().player());
  const Formation enemy = formationOf(monsters, checkpoint.enemies);
  find<Text>("ownPower").setText(shortNumber(fightPower(own)));
  find<Text>("ownPower").setTextColor(colorOfOdds(own, enemy));
  find<Text>("enemyPower").setText(shortNumber(fightPower(enemy)));

  // A troop's name tells nothing of its six tanks; only what bears one of its own keeps it.
  const auto nameOf = [&](const Monster& unit) {
    const auto isNamesake = [&](UnitId other) {
      const Monster* comrade = monsters.find(other);
      return comrade && comrade != &unit && comrade->name == unit.name;
    };
    const bool isShared =
        std::any_of(checkpoint.enemies.begin(), checkpoint.enemies.end(), isNamesake);
    return isShared ? tables().of<TankModel>().at(unit.fighter.tank).name : unit.name;
  };
  for (size_t slot = 0; slot < formationSlots; ++slot) {
    Node& place = find("enemy" + std::to_string(slot + 1));
    const Monster* unit = monsters.find(checkpoint.enemies[slot]);
    place.find("unit").setVisible(unit);
    if (!unit) continue;
    place.find<Sprite>("icon").setPicture(tankIcon(unit->fighter.tank));
    place.find<Text>("name").setMaxWidth(165);
    place.find<Text>("name").setText(nameOf(*unit));
    place.find<Text>("level").setText("Lv." + std::to_string(unit->fighter.level));
  }
  useFrame(6, "Resources/campaign/chakanzhanli.png");
  closeOutside();
}
