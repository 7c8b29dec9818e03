#include "view/classicbattle/ClassicBattleTip.h"

#include <sstream>

#include "engine/Text.h"

namespace {

std::string ruleOf(const ClassicBattle& battle) {
  std::ostringstream times;  // "2倍", "1.5倍"
  times << battle.coefficient << "倍";
  switch (battle.type) {
    case PlayType::Blitz:
      return "闪电战：我方战车开战时士气+" + std::to_string(battle.argument);
    case PlayType::Attrition:
      return "消耗战：双方战车的生命都提高到" + times.str();
    case PlayType::Showdown:
      return "决战：敌军王牌单车迎战，生命提高到" + times.str();
    case PlayType::Positional:
      break;
  }
  return "阵地战：双方正面交锋，没有特殊规则";
}

}  // namespace

ClassicBattleTip::ClassicBattleTip(const ClassicBattle& battle)
    : BaseDialog("view/classicbattle/ClassicBattleTip") {
  find<Text>("battleTypeDes").setText(ruleOf(battle));
  find<Text>("battleDes").setText(battle.introduction);
  useFrame(5);
  closeOutside();
}
