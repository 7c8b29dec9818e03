#include "command/RefusalCommand.h"

#include <map>
#include <stdexcept>

#include "manager/Game.h"
#include "rules/Shortage.h"
#include "rules/Texts.h"
#include "utils/AwardUtils.h"
#include "utils/NumberText.h"
#include "view/Alert.h"
#include "view/Entrance.h"
#include "widget/Repeater.h"
#include "widget/Toast.h"

namespace {

std::map<Refusal, WayOut::Open>& waysOut() {
  static std::map<Refusal, WayOut::Open> all;
  return all;
}

std::string nameOfMissing(Refusal shortage) {
  const int type = static_cast<int>(withoutThing(shortage)) - static_cast<int>(shortOf({}));
  return lookOf({1, AwardType{type}, missingThing(shortage)}).name;
}

}  // namespace

WayOut::WayOut(Refusal shortage, Open open) {
  if (!waysOut().emplace(shortage, open).second) {
    throw std::logic_error("two ways out of refusal " + std::to_string(int(shortage)));
  }
}

void offerSource(AwardType missing, ModuleType source, const std::string& how,
                 std::function<void()> go) {
  const std::string shortage = resultMessage(tables(), shortOf(missing)) + "，";
  if (const std::string when = whenOpened(source); !when.empty()) return toast(shortage + when);
  if (!go) go = [source] { openModule(source); };
  confirm(shortage + how + "，是否前往？", std::move(go));
}

void askToPay(const AwardList& price, int chance, std::function<void()> pay) {
  const std::string risk = chance < 1000 ? "，成功率" + percentText(chance) + "，失败时不返还" : "";
  confirm("这次要花费" + inWords(price) + risk + "，确定吗？", std::move(pay));
}

void showRefusal(Refusal code) {
  const auto way = waysOut().find(withoutThing(code));
  if (way != waysOut().end() && !Repeater::isActing()) return way->second();
  toast(wordsOf(code));
}

std::string wordsOf(std::optional<Refusal> code) {
  if (!code) return "";
  return resultMessage(tables(), *code, missingThing(*code) ? nameOfMissing(*code) : "");
}
