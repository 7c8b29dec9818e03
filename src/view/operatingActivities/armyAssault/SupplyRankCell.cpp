#include "view/operatingActivities/armyAssault/SupplyRankCell.h"

#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/event/ArmyAssault.h"
#include "view/template/Parts.h"

SupplyRankCell::SupplyRankCell(const RankRow& row)
    : BaseItem("view/operatingActivities/armyAssault/SupplyRankCell") {
  find<Text>("numTxt").setText(std::to_string(row.place));
  if (row.place <= 3) {
    find<Sprite>("war_mobilization_0010_3")
        .setPicture("Resources/operatingActivities/army_assault/place_" +
                    std::to_string(row.place) + ".png");
  }
  auto& name = find<Text>("nameTxt");
  name.setMaxWidth(180);
  name.setText(row.name);
  if (row.player != PlayerId{} && row.player == user().commander().id)
    name.setTextColor(ink::kGreen);
  find<Text>("timesTxt").setText(std::to_string(row.score) + "次");
  find<Text>("earningsTxt")
      .setText("补给" + std::to_string(earningsOfPlace(tables(), row.place)) + "%收益");
}
