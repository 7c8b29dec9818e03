#include "view/examine/ExamineAchievement.h"

#include "engine/Text.h"
#include "view/examine/ExamineAchievementCell.h"

ExamineAchievement::ExamineAchievement(const Profile& profile)
    : BaseItem("view/examine/ExamineAchievement"),
      sets_(profile.achievements),
      list_(layout(), {117, 63, 843, 308}, {.size = {843, 104}}, [this](int row) {
        return std::make_unique<ExamineAchievementCell>(sets_[size_t(row)]);
      }) {
  list_.show(int(sets_.size()));
  if (!sets_.empty()) return;
  auto& none = layout().make<Text>("尚未激活坦克成就", 24);
  none.setName("none");
  none.setPosition({540, 220});
}
