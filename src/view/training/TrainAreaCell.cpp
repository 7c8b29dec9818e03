#include "view/training/TrainAreaCell.h"

#include <algorithm>

#include "manager/Game.h"
#include "utils/AwardUtils.h"
#include "utils/NumberText.h"
#include "view/common/followTime.h"
#include "view/style/Type.h"

TrainAreaCell::TrainAreaCell(const TrainingSlot* slot) : BaseItem("view/training/TrainAreaCell") {
  auto& level = find<Text>("tankLevel");
  auto& name = find<Text>("tankName");
  name.setText("");
  find("trainLevel").setVisible(slot);
  if (!slot) {
    level.setText("未开启");
    find<Sprite>("tankSprite").setPicture("Resources/common/icon/c_8.png");
    find<Button>("upgradeBtn").setTitle("开启");
    return;
  }
  find<Sprite>("trainLevel")
      .setPicture("Resources/training/train_level_" + std::to_string(slot->quality) + ".png");
  find("upgradeBtn").setVisible(slot->quality < highestSlotQuality);
  if (slot->tank == TankId{}) {
    level.setText("空闲");
    return;
  }

  const AwardLook look = lookOf({1, AwardType::Tank, int(slot->tank)});
  find<ImageView>("bgQuality").setPicture(look.frame);
  find<Sprite>("tankSprite").setPicture(look.picture);
  level.setText("LV." + std::to_string(user().get<Garage>().tanks.at(slot->tank).level));
  name.setMaxWidth(160);
  name.setText(look.name);
  find<Text>("timeLeft").setStyle(type::onPicture(type::small(ink::kGreen)));
  const auto showTime = [this, end = slot->end] {
    find<Text>("timeLeft").setText(timeLeftText(std::max<Time>(0, end - user().now())));
  };
  showTime();
  following_ = followTime(showTime, showTime);
}
