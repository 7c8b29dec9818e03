#include "view/mine/UpgradeMineTip.h"

#include "command/RefusalCommand.h"
#include "manager/Game.h"
#include "rules/mine/Mine.h"
#include "utils/NumberText.h"
#include "view/Alert.h"

void openUpgradeMineTip(MineUpgrade which) {
  const Mine& mine = user().get<Mine>();
  const auto refusal = whyNotUpgrade(tables(), user().player(), which, user().now());
  const MineLevel* next = nextLevel(tables(), mine, which);
  if (!next) return showRefusal(*refusal);

  const MineLevel& present = tables().of<MineLevel>().at(levelOf(mine, which));
  std::string text =
      which == MineUpgrade::Productivity
          ? "生产力升至" + std::to_string(next->id) + "级\n银币产量提升" +
                std::to_string(present.bonus) + "% → " + std::to_string(next->bonus) + "%"
          : "掠夺等级升至" + std::to_string(next->id) + "级\n更容易找到储量丰富的矿区";
  if (refusal == mineLevelTooHigh) {
    return notice(text + "\n指挥官达到" + std::to_string(next->commanderLevel) + "级后可以升级");
  }
  confirm(text + "\n需要" + shortNumber(next->price) + "银币", [which] {
    requests().order("mine.upgrade", {{"what", which}});
  });
}
