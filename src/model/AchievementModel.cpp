#include "model/AchievementModel.h"

#include <algorithm>
#include <iterator>
#include <ranges>
#include <utility>

#include "engine/Ticker.h"
#include "manager/Game.h"
#include "rules/Tally.h"
#include "rules/TankModel.h"
#include "rules/Unlocks.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

constexpr size_t kNamed = 2;  // of many new tanks, so that they fit into a line

}  // namespace

AchievementModel::AchievementModel()
    : switched_(user().onSwitch([this] {
        known_ = false;
        added_.clear();
      })),
      changed_(user().onChange([this] { follow(); })),
      topChanged_(views().onTopChange([this] { announce(); })) {}

void AchievementModel::follow() {
  const auto& collection = user().get<Collection>();
  if (!collection.begun) return;
  std::ranges::set_difference(collection.tanks, tanks_, std::inserter(added_, added_.end()));
  tanks_ = collection.tanks;
  // At first those that came before, and nothing while the catalogue is closed.
  if (!std::exchange(known_, true) || !isOpen(tables(), "achievement", user().commander().level)) {
    added_.clear();
  }
  announce();
}

void AchievementModel::announce() {
  if (added_.empty()) return;
  waiting_ = ticker().after(0, [this] {
    if (added_.empty() || !views().interruptible()) return;
    const auto& models = tables().of<TankModel>();
    std::string names;
    for (const TankId tank : added_ | std::views::take(kNamed)) {
      names += (names.empty() ? "" : "、") + models.at(tank).name;
    }
    if (added_.size() > kNamed) names += "等" + std::to_string(added_.size()) + "辆";
    added_.clear();
    toastNewTank(names);
  });
}
