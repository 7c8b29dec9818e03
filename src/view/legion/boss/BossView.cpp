#include "view/legion/boss/BossView.h"

#include <algorithm>

#include "command/RefusalCommand.h"
#include "manager/Game.h"
#include "model/LegionModel.h"
#include "model/RedDotModel.h"
#include "rules/battle/Monster.h"
#include "rules/data/Tables.h"
#include "utils/NumberText.h"
#include "utils/TankPictures.h"
#include "view/battle/showFight.h"
#include "view/legion/basic/TopMembers.h"
#include "view/template/ListDialog.h"
#include "view/template/ListRow.h"
#include "widget/ViewStack.h"

namespace {

// What each place in the ranking brings, if the boss falls and if it doesn't.
class BossAwards : public ListDialog {
 public:
  BossAwards()
      : ListDialog("Resources/legion/title_boss.png", [this](int row) {
          const LegionBossAward& award = tables().of<LegionBossAward>().rows()[size_t(row)];
          const auto boss = size_t(legionModel().state().boss - 1);
          return std::make_unique<ListRow>(
              ListRow::Content{.name = "第" + std::to_string(award.id) + "名",
                               .awards = falls_ ? award.fallenAward[boss] : award.award[boss]});
        }) {
    useMaterial(Material::Canvas);
    foot("奖励周一零点按本周伤害排名发放，在军团主界面领取");
    tabs({"击毁奖励", "未击毁奖励"}, [this](int tab) {
      falls_ = tab == 0;
      showRows(int(tables().of<LegionBossAward>().size()));
    });
  }

 private:
  bool falls_ = true;
};

}  // namespace

LegionBossView::LegionBossView()
    : FieldView("Resources/legion/title_boss.png", "Resources/legion/boss.jpg"),
      changed_(legionModel().onChange([this] { show(); })) {
  letWindBlow();
  choice(1, "奖励", [] { openView<BossAwards>(); });
  show();
}

void LegionBossView::show() {
  const LegionState& state = legionModel().state();
  const Monster& boss = tables().of<Monster>(legionBossTable).at(UnitId{state.boss});
  showFigure(tankPicture(boss.fighter.tank), boss.name);
  showBar(float(state.bossHp * 100 / std::max<int64_t>(1, state.bossFullHp)),
          state.bossHp > 0 ? shortNumber(state.bossHp) + "/" + shortNumber(state.bossFullHp)
                           : "已被击毁");
  const TopMembers top(state.bossFighters, shortNumber, "还没有人出击");
  showTop("伤害排名", top.lines);
  const int left = bossFightsADay - membership().bossFights.today(user().now());
  std::vector<Fact> facts{
      {"今日剩余", std::to_string(left) + "次", ink::kGreen},
      {"当前排名", top.ownPlace ? "第" + std::to_string(top.ownPlace) + "名" : "未上榜",
       ink::kGold}};
  showState("我的战况", facts);
  hint(state.bossHp > 0 ? "本周内全团合力击毁BOSS，所有出击者按名次得到更丰厚的奖励"
                        : "本周BOSS已被击毁，奖励周一零点按名次发放，在军团主界面领取");
  auto& attack = act("出击", [this] { fight(); });
  const auto no = whyNotFightBoss(user().player(), user().now());
  attack.setEnabled(mayFight(), wordsOf(state.bossHp > 0 ? no : bossFallen));
  setRedDot(attack, isLit("legion_boss"));
}

bool LegionBossView::mayFight() const {
  return legionModel().state().bossHp > 0 && !whyNotFightBoss(user().player(), user().now());
}

void LegionBossView::fight() {
  request_ = legionModel().ask("legion_boss.attack", {}, [this](const Reply& reply) {
    FightEnding ending{.lines = {"造成伤害 " + shortNumber(reply.get<int64_t>("damage"))}};
    if (legionModel().state().bossHp == 0) ending.lines.push_back("BOSS已被击毁！");
    if (mayFight()) ending.next = {"再次出击", [this] { fight(); }};
    showFight(reply, std::move(ending));
  });
}
