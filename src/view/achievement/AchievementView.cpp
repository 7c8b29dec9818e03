#include "view/achievement/AchievementView.h"

#include "manager/Game.h"
#include "rules/garage/TankSet.h"
#include "rules/garage/TankStrength.h"
#include "rules/garage/Trial.h"
#include "view/achievement/AchievementItemView.h"

namespace {
constexpr Vec2 kBand{0, 429};  // its top left corner in the dialog's page area
constexpr Rect kList{0, -411, 870, 406};
}  // namespace

const TankSet* setToRaise() {
  const TankSet* best = nullptr;
  int64_t most = -1;
  Trial trial(tables(), user().player(), user().now());
  for (const TankSet& set : tables().of<TankSet>()) {
    if (whyNotRaiseSet(tables(), user().player(), set.id, user().now())) continue;
    raiseSet(trial, set);
    const int64_t power = fightPower(trial.formation());
    trial.undo();
    if (power > most) best = &set, most = power;
  }
  return best;
}

void raiseSet(Trial& trial, const TankSet& set) {
  trial.pay(priceOfStar(tables(), trial.player(), set.id));
  ++trial.player().edit<SetStars>().stars[set.id];
}

AchievementView::AchievementView()
    : BaseItem("view/achievement/AchievementView"),
      list_(layout(), kList, {.size = {870, 408}, .origin = {0, 12}}, [](int row) {
        return std::make_unique<AchievementItemView>(tables().of<TankSet>().rows()[size_t(row)]);
      }) {
  layout().setPosition(kBand);
  list_.scroll().setZ(-1);  // below the strips
  const auto& sets = tables().of<TankSet>().rows();
  list_.show(int(sets.size()));
  if (const TankSet* best = setToRaise()) list_.scrollTo(int(best - &sets.front()));
  changed_ = user().onChange([this] { list_.refresh(); });
}
