#include "view/battle/showFight.h"

#include "manager/Game.h"
#include "view/scene/BattleScene.h"
#include "widget/ViewStack.h"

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
  if (views().top()) end.asker = views().top()->life();
  auto& battle = openView<BattleScene>(reply.get<FightRecord>("fight"), std::move(end));
  if (battle.isSkipped()) battle.skip();
}

PendingReply watchFight(int64_t fight) {
  return requests().send("fight.watch", {{"fight", fight}}, [](const Reply& reply) {
    openView<BattleScene>(reply.get<FightRecord>("fight"), BattleEnd{});
  });
}
