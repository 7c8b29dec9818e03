#include "view/battle/showFight.h"

#include "manager/Game.h"
#include "view/Alert.h"
#include "view/scene/BattleScene.h"
#include "widget/ViewStack.h"

namespace {

// It was fought by other rules, which might let another side win now.
void tellResult(const FightRecord& fight) {
  std::string result = fight.attacker.name + " 对 " + fight.defender.name;
  if (!isAgainstBoss(fight)) {
    result +=
        "\n" + (fight.winner == Side::Attacker ? fight.attacker : fight.defender).name + "获胜";
  }
  notice(result + "\n战斗规则已更新，无法重放这场战斗");
}

}  // namespace

void showFight(const Reply& reply, FightEnding ending) {
  BattleEnd end{.awards = reply.awards(),
                .exp = reply.get<int64_t>("exp"),
                .fight = reply.get<int64_t>("fightId"),
                .supplies = reply.get<AwardList>("supplies"),
                .lines = std::move(ending.lines),
                .gain = std::move(ending.gain),
                .leave = std::move(ending.leave),
                .help = std::move(ending.help),
                .next = std::move(ending.next),
                .another = ending.another};
  // If its result page has led here.
  if (BaseView* before = views().find("BattleView")) {
    views().closeAbove(*before);
    before->close();
  }
  openView<BattleScene>(reply.get<FightRecord>("fight"), std::move(end));
}

PendingReply watchFight(int64_t fight) {
  return requests().send("fight.watch", {{"fight", fight}}, [](const Reply& reply) {
    const auto record = reply.get<FightRecord>("fight");
    if (record.edition == tables().edition()) {
      openView<BattleScene>(record, BattleEnd{.isPast = true});
    } else {
      tellResult(record);
    }
  });
}
