#include "view/garage/offerNewcomer.h"

#include "manager/Game.h"
#include "rules/TankModel.h"
#include "rules/garage/Newcomer.h"
#include "view/Alert.h"

void offerNewcomer(const Newcomer& newcomer) {
  const auto nameOf = [](TankId tank) { return tables().of<TankModel>().at(tank).name; };
  const bool isOnBench = newcomer.instead != TankId{};
  std::string question = isOnBench ? nameOf(newcomer.tank) + "能比" + nameOf(newcomer.instead) +
                                         "更强。换它上阵，装备和乘员一并接手"
                                   : nameOf(newcomer.tank) + "还没有装备。从仓库给它配上最好的";
  if (newcomer.cards > 0) {
    question += "，再用" + std::to_string(newcomer.cards) + "张经验卡训练";
  }
  confirm(question + "？", [newcomer, isOnBench] {
    if (isOnBench) {
      requests().tell("garage.replace", {{"tank", newcomer.tank}, {"instead", newcomer.instead}});
    }
    requests().tell("garage.prepare", {{"tank", newcomer.tank}});
  });
}
