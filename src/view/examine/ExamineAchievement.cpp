#include "view/examine/ExamineAchievement.h"

#include "view/examine/ExamineAchievementCell.h"

ExamineAchievement::ExamineAchievement(const Profile& profile)
    : BaseItem("view/examine/ExamineAchievement"),
      sets_(profile.achievements),
      list_(layout(), {117, 63, 843, 308}, {.size = {843, 104}}, [this](int row) {
        return std::make_unique<ExamineAchievementCell>(sets_[size_t(row)]);
      }) {
  list_.show(int(sets_.size()));
}
