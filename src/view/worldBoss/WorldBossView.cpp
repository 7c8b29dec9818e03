#include "view/worldBoss/WorldBossView.h"

#include "command/RefusalCommand.h"
#include "manager/Game.h"
#include "model/RedDotModel.h"
#include "rules/TankModel.h"
#include "rules/modes/WorldBoss.h"
#include "utils/NumberText.h"
#include "utils/TankPictures.h"
#include "view/Alert.h"
#include "view/Entrance.h"
#include "view/activity/MoreAttempts.h"
#include "view/battle/BattleShareDialog.h"
#include "view/battle/showFight.h"
#include "view/common/followTime.h"
#include "view/template/RankingDialog.h"
#include "widget/ViewStack.h"

namespace {

constexpr size_t kBest = 6;  // visible places of the ranking

const Entrance entrance{ModuleType::WorldBoss, [] { openView<WorldBossView>(); }, nullptr,
                        [] { return bossFightsLeft(user().player(), user().now()); }};
const RedDotRule waits{"boss",
                       [] { return hasAttempt(user().get<WorldBoss>().attempts, bossTerms); }};

}  // namespace

WorldBossView::WorldBossView()
    : FieldView("Resources/worldBoss/title.png", "Resources/worldBoss/bg.jpg"),
      following_(followTime([this] { show(); }, [this] { showTime(); })),
      loadingOthers_(followOthers(*this, [this] { load(); })) {
  setName("WorldBossView");
  letWindBlow();
  choice(1, "排名奖励", [] {
    openView<RankingDialog>(
        RankingDialog::Look{.ranking = "world_boss",
                            .title = "Resources/worldBoss/ranking.png",
                            .awards = "boss_award",
                            .note = std::to_string(bossSleeps) + ":00按最终名次由邮件发奖"});
  });
  choice(2, "鼓舞", [this] {
    if (const auto no = whyNotBoostAtBoss(tables(), user().player(), user().now()))
      return showRefusal(*no);
    confirm("花费" + std::to_string(bossBoostPrice) + "钻石，将今日对世界BOSS的攻击提升" +
                std::to_string(bossBoostStep) + "%？",
            [this] { request_ = requests().send("world_boss.boost", {}); });
  });
  const std::string end = std::to_string(bossSleeps) + "点";
  hint("每天" + std::to_string(bossWakes) + "点苏醒，" + end + "沉睡\n按全天累计伤害排名，" + end +
       "前名次还会变");
  show();
  load();
}

void WorldBossView::load() {
  ranking_ =
      requests().sendQuietly("ranking.list", {{"name", "world_boss"}}, [this](const Reply& reply) {
        best_ = reply.get<std::vector<RankRow>>("rows");
        own_ = reply.get<RankRow>("own");
        show();
      });
}

void WorldBossView::show() {
  const Time now = user().now();
  const TankId tank = bossTank(now);
  showFigure(tankPicture(tank), "世界BOSS " + tables().of<TankModel>().at(tank).name);
  auto& attack = act("出击", [this] { fight(); });
  const Attempts& attempts = user().get<WorldBoss>().attempts;
  attack.setEnabled(mayPlay(attempts, bossTerms), whyNotPlay(attempts, bossTerms));
  setRedDot(attack, isLit("boss"));
  const auto no = whyNotBoostAtBoss(tables(), user().player(), now);
  find("foot/blueBtn")
      .find<Button>("Button_1")
      .setEnabled(!no || no == shortOf(AwardType::Diamond), wordsOf(no));
  showTime();
  showState("我的战况",
            {{"今日伤害", own_ ? shortNumber(own_->score) : "", ink::kGold},
             {"暂列名次", placeText(own_)},
             {"剩余次数", std::to_string(bossFightsLeft(user().player(), now)), ink::kGreen},
             {"攻击鼓舞", "+" + std::to_string(bossBoost(user().player(), now)) + "%"}});
  std::vector<Fact> best;
  for (const RankRow& row : best_) {
    if (best.size() == kBest) break;
    const bool own = row.player == user().commander().id;
    best.push_back({std::to_string(row.place) + " " + row.name, shortNumber(row.score),
                    own ? ink::kGreen : ink::kWhite});
  }
  showTop("伤害排名", best);
}

void WorldBossView::showTime() {
  const Time now = user().now();
  const bool awake = isBossAwake(now);
  const Time awakeFor = hours(bossSleeps - bossWakes);
  showBar(awake ? 100.f * float(bossWait(now)) / float(awakeFor) : 0,
          (awake ? "距离沉睡 " : "距离苏醒 ") + clockText(bossWait(now)));
}

void WorldBossView::fight() {
  useAttempt(user().get<WorldBoss>().attempts, bossTerms, "world_boss.buy_attempt", [this] {
    request_ = requests().send("world_boss.fight", {}, [this](const Reply& reply) {
      offerToShare(reply);
      const std::string damage = shortNumber(reply.get<int64_t>("damage"));
      const std::string place = std::to_string(reply.get<int64_t>("place"));
      FightEnding ending{
          .lines = {"造成伤害 " + damage,
                    "暂列第" + place + "名，" + std::to_string(bossSleeps) + "点按最终名次发奖"}};
      if (hasAttempt(user().get<WorldBoss>().attempts, bossTerms))
        ending.next = {"再次出击", [this] { fight(); }};
      showFight(reply, std::move(ending));
    });
  });
}

// The plain end page of these fights has no button for it.
void WorldBossView::offerToShare(const Reply& fight) {
  Node& box = find("state");
  if (Node* old = box.lookFor("shareBtn")) old->remove();
  auto& share = box.make<StandardButton>(
      StandardButton::Skin::Blue, "分享战报",
      [this, record = fight.get<FightRecord>("fight"), number = fight.get<int64_t>("fightId")] {
        askToShare(record, false, [this, number] { request_ = shareFight(number); });
      });
  share.setName("shareBtn");
  share.setPosition({box.size().width / 2, 52});
}
