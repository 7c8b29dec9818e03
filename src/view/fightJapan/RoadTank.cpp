#include "view/fightJapan/RoadTank.h"

#include <algorithm>

#include "engine/Layout.h"
#include "manager/Game.h"
#include "model/FightJapanGarageModel.h"
#include "model/GarageModel.h"
#include "rules/modes/Expedition.h"
#include "utils/NumberText.h"
#include "utils/TankPictures.h"
#include "view/Alert.h"
#include "view/garage/TankSelectDialog.h"
#include "widget/ViewStack.h"

namespace {

constexpr int kWounded = 40;  // per cent left, below which the bar warns

// In a nested `RoadHealth`.
void showHealth(Node& unit, int lost) {
  const int left = wholeTank - lost;
  const int percent = left == 0 ? 0 : std::max(1, left * 100 / wholeTank);
  auto& bar = unit.find<LoadingBar>("health");
  bar.setPicture(percent < kWounded ? "Resources/fight_japan/health_low.png"
                                    : "Resources/fight_japan/health.png");
  bar.setPercent(float(percent));
  unit.find<Text>("percent").setText(std::to_string(percent) + "%");
}

void revive(TankId tank) {
  const int64_t price = revivalPrice(user().get<Expedition>());
  confirm("复活" + tables().of<TankModel>().at(tank).name + "需要" + std::to_string(price) +
              "瓶威士忌\n复活后恢复全部生命（拥有" + shortNumber(user().amount(AwardType::Whisky)) +
              "瓶）",
          [tank] {
            requests().order("expedition.revive", {{"tank", tank}});
          });
}

// What the run has left of a tank, in its row of the choice.
void dress(Node& row, TankId tank) {
  const int lost = lostBy(user().get<Expedition>(), tank);
  const bool fallen = lost >= wholeTank;
  row.find("fightJapanNode").setVisible(fallen);
  row.find("btn").setVisible(!fallen);
  row.find<Button>("resurrectionBtn").onClick([tank] { revive(tank); });
  if (fallen) return;
  Node& health = row.add(createLayout("view/fightJapan/RoadHealth").root);
  health.setPosition({150, 30});
  showHealth(health, lost);
}

}  // namespace

void showRoadTank(Node& place, const std::optional<Fighter>& fighter) {
  place.find("unit").setVisible(fighter.has_value());
  if (!fighter) return;
  const int64_t full = fighter->attributes[AttributeType::Hp];
  const auto lost = static_cast<int>(fighter->lostHp * wholeTank / full);
  place.find<Sprite>("icon").setPicture(tankIcon(fighter->tank));
  place.find<Text>("level").setText("Lv." + std::to_string(fighter->level));
  place.find("fallen").setVisible(lost >= wholeTank);
  showHealth(place.find("unit"), lost);
}

void pickRoadTank(std::function<void(TankId)> picked) {
  const TankPlaces team = FightJapanGarageModel::get().team();
  const auto& run = user().get<Expedition>();
  std::vector<TankId> tanks;
  for (const auto& [tank, state] : user().get<Garage>().tanks) {
    if (std::find(team.begin(), team.end(), tank) == team.end()) tanks.push_back(tank);
  }
  // The strongest that can fight come first, perhaps after a revival.
  const bool mayRevive = user().amount(AwardType::Whisky) >= revivalPrice(run);
  const auto worth = [&](TankId tank) {
    return std::pair(mayRevive || !hasFallen(run, tank), powerOf(tank));
  };
  std::sort(tanks.begin(), tanks.end(), [&](TankId a, TankId b) { return worth(a) > worth(b); });
  openView<TankSelectDialog>("Resources/fight_japan/team.png", "出战", std::move(tanks),
                             std::move(picked), dress);
}
