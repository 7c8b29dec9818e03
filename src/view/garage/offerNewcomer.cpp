#include "view/garage/offerNewcomer.h"

#include "manager/Game.h"
#include "rules/TankModel.h"
#include "rules/garage/Newcomer.h"
#include "view/Alert.h"

void offerNewcomer(const Newcomer& newcomer) {
  const auto nameOf = [](TankId tank) { return tables().of<TankModel>().at(tank).name; };
  const bool isOnBench = newcomer.instead != TankId{};
  const std::string cards = "用" + std::to_string(newcomer.cards) + "张经验卡训练";
  std::string question = nameOf(newcomer.tank);
  if (isOnBench) {
    question += "比" + nameOf(newcomer.instead) + "潜力更高。\n换它上阵，" +
                (newcomer.isBare ? "从仓库配上最好的装备" : "装备和乘员一并接手");
  } else if (newcomer.isBare) {
    question += "还没有装备。从仓库给它配上最好的";
  } else {
    question += "的等级落后了。" + cards;
  }
  if (newcomer.cards > 0 && isOnBench) question += "，\n再" + cards;
  confirm(question + "？", [newcomer, isOnBench] {
    if (isOnBench) {
      requests().order("garage.replace", {{"tank", newcomer.tank}, {"instead", newcomer.instead}});
    }
    const bool isTaught = newcomer.cards > 0;
    requests().order(isTaught ? "garage.prepare" : "equip.mount_best", {{"tank", newcomer.tank}});
  });
}
