#include "view/examine/ExamineAchievementCell.h"

#include "engine/Text.h"

ExamineAchievementCell::ExamineAchievementCell(const Profile::Achievement& set)
    : BaseItem("view/examine/ExamineAchievementCell") {
  find<Text>("name").setText(set.name);
  auto bonus = set.bonuses.begin();
  for (const std::string slot : {"1", "2", "3"}) {
    const bool has = bonus != set.bonuses.end();
    find("att" + slot).setVisible(has);
    find("value" + slot).setVisible(has);
    if (!has) continue;
    find<Text>("att" + slot).setText(nameOf(bonus->first));
    find<Text>("value" + slot).setText("+" + std::to_string(bonus->second));
    ++bonus;
  }
}
