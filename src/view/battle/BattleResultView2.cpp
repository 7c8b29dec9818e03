#include "view/battle/BattleResultView2.h"

#include "engine/Text.h"
#include "view/common/AwardRow.h"
#include "view/scene/BattleScene.h"

BattleResultView2::BattleResultView2(BattleScene& battle)
    : BaseDialog("view/battle/BattleResultView2"), battle_(battle) {
  const auto& lines = battle_.end().lines;
  auto& first = find<Text>("text_1");
  first.setText(lines.front());
  find<Text>("text_2").setText(lines.size() > 1 ? lines[1] : "");
  if (lines.size() == 1) first.setPosition({first.position().x, 50});  // the box's middle

  const AwardList& awards = battle_.end().awards;
  find("tip_0").setVisible(!awards.empty());
  Node& row = find("award_node").make<Node>();
  row.setScale(0.8f);
  addAwardRow(row, {0, -100}, awards);

  auto& hint = find("panel").make<Text>("点击任意位置离开", 24);
  hint.setName("click_tip");
  hint.setTextColor({191, 191, 191});
  hint.setPosition({630, 60.3f});  // as on the page of a victory
  battle_.offerNext(find("panel"));
  find<Panel>("backdrop").onClick([this] { back(); });
  stayUntilSeen();
}

void BattleResultView2::back() {
  if (!isSeen()) return;
  close();
  battle_.leave();
}
