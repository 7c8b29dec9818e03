#include "view/Entrance.h"

#include <map>
#include <stdexcept>

#include "manager/Game.h"
#include "model/EventModel.h"
#include "rules/Texts.h"
#include "rules/TimedEvent.h"
#include "rules/Unlocks.h"
#include "view/scene/MainScene.h"
#include "widget/NotOpenYet.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

constexpr int kOpensAt = 5002, kOpensAtShort = 5004, kNotYetShort = 5005;

struct Way {
  Entrance::Open open;
  Entrance::Status status;
  Entrance::Attempts attempts;
};

std::map<ModuleType, Way>& ways() {
  static std::map<ModuleType, Way> all;
  return all;
}

const Way* wayTo(ModuleType module) {
  const auto way = ways().find(module);
  return way == ways().end() ? nullptr : &way->second;
}

// The unlock that the commander hasn't reached yet, or null.
const Unlock* lockOf(ModuleType module) {
  const Unlock* unlock = unlockOf(tables(), module);
  return unlock && !unlock->isOpen(user().commander().level) ? unlock : nullptr;
}

// A screen that has a line for its entry tells there when its event comes again, and stays.
bool endsWithEvent(ModuleType module) {
  return !wayTo(module)->status;
}

void enter(ModuleType module, TankId tank) {
  const BaseView* before = views().top();
  wayTo(module)->open();
  if (endsWithEvent(module) && views().top() != before) closeWithEvent(*views().top(), module);
  if (tank != TankId{}) views().top()->lookAt(tank);
}

}  // namespace

Entrance::Entrance(ModuleType module, Open open, Status status, Attempts attempts) {
  if (!ways().emplace(module, Way{open, status, attempts}).second) {
    throw std::logic_error("two entrances lead to module " + std::to_string(int(module)));
  }
}

std::string whenOpened(ModuleType module) {
  const Unlock* lock = lockOf(module);
  return lock && lock->offered ? lock->name + clientText(tables(), kOpensAt, {lock->level}) : "";
}

bool mayEnter(ModuleType module) {
  if (const std::string when = whenOpened(module); !when.empty()) {
    toast(when);
  } else if (lockOf(module) || !wayTo(module)) {
    notOpenYet();
  } else if (endsWithEvent(module) && pauses(module)) {
    toast(resultMessage(tables(), eventOver));
  } else {
    return true;
  }
  return false;
}

Signal<ModuleType>& moduleOpened() {
  static Signal<ModuleType> opened;
  return opened;
}

void openModule(ModuleType module, TankId tank) {
  if (!mayEnter(module)) return;
  moduleOpened()(module);
  enter(module, tank);
}

void goToModule(ModuleType module, TankId tank) {
  if (!mayEnter(module)) return;
  moduleOpened()(module);
  goHome([module, tank] { enter(module, tank); });
}

std::string statusOf(ModuleType module) {
  if (const Unlock* lock = lockOf(module); lock && lock->offered) {
    return clientText(tables(), kOpensAtShort, {lock->level});
  }
  const Way* way = wayTo(module);
  if (!way) return clientText(tables(), kNotYetShort);
  return way->status ? way->status() : "";
}

bool hasEntrance(ModuleType module) {
  return wayTo(module);
}

std::optional<int> attemptsLeft(ModuleType module) {
  const Way* way = wayTo(module);
  if (!way || !way->attempts || lockOf(module)) return std::nullopt;
  return way->attempts();
}
