#include "view/fightJapan/EnemyInfoDialog.h"

#include <algorithm>
#include <numeric>

#include "manager/Game.h"
#include "model/FightJapanGarageModel.h"
#include "rules/garage/PowerLeft.h"
#include "rules/garage/TankStrength.h"
#include "rules/modes/Expedition.h"
#include "utils/NumberText.h"
#include "view/battle/showFight.h"
#include "view/common/StandardButton.h"
#include "view/fightJapan/EncourageDialog.h"
#include "view/fightJapan/ExUserCell.h"
#include "view/fightJapan/RoadTank.h"
#include "view/template/Parts.h"
#include "widget/ViewStack.h"

namespace {

constexpr Vec2 kReserves{0, -240};  // left of the other buttons

std::string of(int part, int whole) {
  return "(" + std::to_string(part) + "/" + std::to_string(whole) + ")";
}

}  // namespace

EnemyInfoDialog::EnemyInfoDialog(int stop, std::function<void()> goOn)
    : BaseDialog("view/fightJapan/EnemyInfoDialog"),
      stop_(stop),
      goOn_(std::move(goOn)),
      reserves_(layout().make<StandardButton>(StandardButton::Skin::Blue, "一键上阵",
                                              [this] {
                                                FightJapanGarageModel::get().fill();
                                                show();
                                              })),
      changed_(user().onChange([this] { show(); })) {
  for (size_t place = 0; place < formationSlots; ++place) {
    const std::string number = std::to_string(place + 1);
    find("enemy" + number + "/add").setVisible(false);
    find<ImageView>("own" + number + "/place").onClick([this, place] { tap(place); });
  }
  auto& boost = find("boostBtn").make<StandardButton>(StandardButton::Skin::Blue, "鼓舞", [] {
    openView<EncourageDialog>();
  });
  boost.setName("openBoosts");
  reserves_.setName("reservesBtn");
  reserves_.setPosition(kReserves);
  auto& go =
      find("fightBtn").make<StandardButton>(StandardButton::Skin::Red, "出战", [this] { fight(); });
  go.setName("goBtn");
  useFrame(1, "Resources/fight_japan/enemy.png");
  closeOutside();
  if (FightJapanGarageModel::get().hasLosses()) FightJapanGarageModel::get().fill();
  show();
}

void EnemyInfoDialog::show() {
  const auto& run = user().get<Expedition>();
  const auto road = roadOf(tables());
  const int number = road.at(stop_ - 1).enemy;
  const RoadEnemy& enemy = run.enemies.at(number - 1);
  const ExpeditionStage& stage = stageOf(tables(), enemy);
  const Formation other = formationOf(tables(), enemy);
  const Formation own =
      expeditionFormation(tables(), user().player(), FightJapanGarageModel::get().team());

  const auto& tanks = user().get<Garage>().tanks;
  const auto fit = std::count_if(tanks.begin(), tanks.end(),
                                 [&](auto& tank) { return !hasFallen(run, tank.first); });
  const Commander& commander = user().commander();
  const auto card = [this](const char* node, int head, const std::string& name, int level,
                           const std::string& count) {
    find(node).removeChildren();
    find(node).make<ExUserCell>(head, name, level, count);
  };
  card("ownCard", commander.head, commander.name, commander.level,
       "可战" + of(int(fit), int(tanks.size())));
  card("enemyCard", 0, stage.name, stage.level, of(number, int(run.enemies.size())));

  for (size_t place = 0; place < formationSlots; ++place) {
    const std::string slot = std::to_string(place + 1);
    showRoadTank(find("own" + slot), own[place]);
    find("own" + slot + "/add").setVisible(!own[place]);
    showRoadTank(find("enemy" + slot), other[place]);
  }
  find<Text>("ownPower").setText(shortNumber(powerLeft(own)));
  find<Text>("ownPower").setTextColor(colorOfOdds(own, other));
  find<Text>("enemyPower").setText(shortNumber(powerLeft(other)));
  const int boosts = std::accumulate(run.boosts.begin(), run.boosts.end(), 0);
  const TankPlaces team = FightJapanGarageModel::get().team();
  const auto no = whyNotFight(tables(), user().player(), stop_, team);
  find<StandardButton>("goBtn").setEnabled(!no, wordsOf(no));
  const bool isFull = std::ranges::find(team, TankId{}) == team.end();
  reserves_.setEnabled(withReserves(tables(), user().player(), team) != team,
                       isFull ? "没有空位" : "没有可出战的后备战车");
  find<Text>("boosts").setText(boosts ? "本轮已鼓舞\n" + std::to_string(boosts) + "次" : "");
}

void EnemyInfoDialog::tap(size_t place) {
  auto& model = FightJapanGarageModel::get();
  if (model.team()[place] == TankId{}) {
    fill(place);
  } else {
    model.put(place, {});
    show();
  }
}

// The choice stays open until all places are taken.
void EnemyInfoDialog::fill(size_t place) {
  pickRoadTank([this, place](TankId tank) {
    FightJapanGarageModel::get().put(place, tank);
    show();
    const TankPlaces team = FightJapanGarageModel::get().team();
    const auto empty = std::find(team.begin(), team.end(), TankId{});
    if (empty != team.end()) fill(size_t(empty - team.begin()));
  });
}

void EnemyInfoDialog::fight() {
  request_ = requests().send("expedition.fight",
                             {{"stop", stop_}, {"tanks", FightJapanGarageModel::get().team()}},
                             [this](const Reply& reply) {
                               FightJapanGarageModel::get().forget();
                               FightEnding ending{.next = {"继续前进", goOn_}};
                               close();
                               showFight(reply, std::move(ending));
                             });
}
