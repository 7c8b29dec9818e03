#include "view/battle/BattleResultView1.h"

#include <algorithm>

#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/BattleAdvice.h"
#include "view/Entrance.h"
#include "view/battle/BattleScene.h"
#include "view/common/AwardItem.h"

namespace {

// Where the supplies lie on the victory board, below their heading.
constexpr Rect kSupplies{70, 80, 590, 150};
constexpr float kWidest = 112;  // from one award to the next

}  // namespace

BattleResultView1::BattleResultView1(BattleScene& battle)
    : BaseDialog("view/battle/BattleResultView1"), battle_(battle) {
  const bool won = battle.report().winner == Side::Attacker;
  find("winNode").setVisible(won);
  find("title").setVisible(won);
  find("failNode").setVisible(!won);
  find("additionNode").setVisible(false);
  if (won) {
    showSupplies();
  } else {
    showAdvice();
  }
  find<Button>("replayBtn").onClick([this] {
    battle_.replay();
    close();
  });
  find<Button>("shareBtn").onClick([] { openModule(ModuleType::Chat); });
  closeOutside();
}

void BattleResultView1::showSupplies() {
  const AwardList& awards = battle_.end().awards;
  Node& board = find("winBg");
  find("tip_0").setVisible(!awards.empty() || battle_.end().exp > 0);  // a replay brings nothing
  if (battle_.end().exp > 0) {
    find<Text>("tip_0").setText("获得物资  经验+" + std::to_string(battle_.end().exp));
  }
  const float step = std::min(kWidest, kSupplies.width / float(std::max<size_t>(1, awards.size())));
  float x = kSupplies.x + (kSupplies.width - step * float(awards.size() - 1)) / 2;
  for (const AwardEntry& award : awards) {
    auto& item = board.make<AwardItem>(award, true);
    item.setPosition({x, kSupplies.y + kSupplies.height / 2});
    item.setScale(std::min(1.f, step / kWidest) * 0.9f);
    x += step;
  }
}

void BattleResultView1::showAdvice() {
  const BattleAdvice& advice = adviceFor(tables(), user().commander().level);
  for (size_t i = 0; i < advice.ways.size(); ++i) {
    const std::string number = std::to_string(i + 1);
    find<Text>("label" + number).setText(advice.ways[i].name);
    const ModuleType module = advice.ways[i].module;
    auto& way = find<ImageView>("item" + number);
    way.onClick([module] { goToModule(module); });
    auto& icon = way.make<Sprite>("Resources/battle/way_" + std::to_string(int(module)) + ".png");
    icon.setPosition({way.size().width / 2, 84});
  }
}

void BattleResultView1::leave() {
  close();
  battle_.leave();
}
