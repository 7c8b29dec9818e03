#include "view/garage/offerNewcomer.h"

#include "manager/Game.h"
#include "rules/TankModel.h"
#include "rules/garage/Crew.h"
#include "rules/garage/Equipment.h"
#include "rules/garage/Newcomer.h"
#include "view/Alert.h"

namespace {

// What a tank takes over from the one whose place it takes; "" if that has nothing.
std::string handedOver(TankId from) {
  const bool equipment = outfitOf(tables(), user().player(), from) != Outfit{};
  const bool crew = crewOf(tables(), user().player(), from) != CrewSeats{};
  if (!equipment && !crew) return "";
  return std::string(!crew ? "装备" : equipment ? "装备和乘员" : "乘员") + "一并接手";
}

std::string exchangeText(const Newcomer& newcomer, const std::string& lessons) {
  std::string text = "换它上阵";
  const char* gap = "，";
  for (const std::string& part :
       {handedOver(newcomer.instead), std::string(newcomer.isBare ? "从仓库配上最好的装备" : ""),
        newcomer.cards > 0 ? "再" + lessons : ""}) {
    if (part.empty()) continue;
    text += gap + part;
    gap = "，\n";
  }
  return text;
}

}  // namespace

void offerNewcomer(const Newcomer& newcomer) {
  const auto nameOf = [](TankId tank) { return tables().of<TankModel>().at(tank).name; };
  const bool isOnBench = newcomer.instead != TankId{};
  const std::string cards = "用" + std::to_string(newcomer.cards) + "张经验卡训练";
  std::string question = nameOf(newcomer.tank);
  if (isOnBench) {
    question += "比" + nameOf(newcomer.instead) + "潜力更高。\n" + exchangeText(newcomer, cards);
  } else if (newcomer.isBare) {
    question += "还没有装备。从仓库给它配上最好的";
  } else {
    question += "的等级落后了。" + cards;
  }
  confirm(question + "？", [newcomer, isOnBench] {
    if (isOnBench) {
      requests().order("garage.replace", {{"tank", newcomer.tank}, {"instead", newcomer.instead}});
    }
    const bool isTaught = newcomer.cards > 0;
    requests().order(isTaught ? "garage.prepare" : "equip.mount_best", {{"tank", newcomer.tank}});
  });
}
