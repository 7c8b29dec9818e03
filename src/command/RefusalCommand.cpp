#include "command/RefusalCommand.h"

#include <map>
#include <stdexcept>

#include "manager/Game.h"
#include "rules/Texts.h"
#include "widget/Toast.h"

namespace {

std::map<Refusal, WayOut::Open>& waysOut() {
  static std::map<Refusal, WayOut::Open> all;
  return all;
}

}  // namespace

WayOut::WayOut(Refusal shortage, Open open) {
  if (!waysOut().emplace(shortage, open).second) {
    throw std::logic_error("two ways out of refusal " + std::to_string(int(shortage)));
  }
}

void showRefusal(Refusal code) {
  const auto way = waysOut().find(code);
  if (way != waysOut().end())
    way->second();
  else
    toast(resultMessage(tables(), code));
}
