#include "view/achievement/AchievementView.h"

#include <algorithm>

#include "manager/Game.h"
#include "rules/garage/TankSet.h"
#include "view/achievement/AchievementItemView.h"

namespace {
constexpr Vec2 kBand{0, 429};  // its top left corner in the dialog's page area
constexpr Rect kList{0, -411, 870, 406};
}  // namespace

AchievementView::AchievementView()
    : BaseItem("view/achievement/AchievementView"),
      list_(layout(), kList, {.size = {870, 408}, .origin = {0, 12}}, [](int row) {
        return std::make_unique<AchievementItemView>(tables().of<TankSet>().rows()[size_t(row)]);
      }) {
  layout().setPosition(kBand);
  list_.scroll().setZ(-1);  // below the strips
  const auto& sets = tables().of<TankSet>().rows();
  list_.show(int(sets.size()));
  const auto ready = std::ranges::find_if(sets, [](const TankSet& set) {
    return !whyNotRaiseSet(tables(), user().player(), set.id, user().now());
  });
  if (ready != sets.end()) list_.scrollTo(int(ready - sets.begin()));
  changed_ = user().onChange([this] { list_.refresh(); });
}
