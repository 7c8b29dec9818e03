#include "view/user/upgrade/RoleUpgradeDialog.h"

#include "command/AwardCommand.h"
#include "engine/Display.h"
#include "manager/Game.h"
#include "rules/Unlocks.h"
#include "view/common/leaveWhenRead.h"
#include "view/user/upgrade/UpgradeInfoCell.h"

constexpr float kLevelToRead = 5;  // seconds

RoleUpgradeDialog::RoleUpgradeDialog(const Commander& before)
    : BaseDialog("view/user/upgrade/RoleUpgradeDialog") {
  for (int level = before.level + 1; level <= user().commander().level; ++level)
    ::add(awards_, tables().of<LevelRow>().at(level).award);
  find("info").make<UpgradeInfoCell>(before, user().commander(), user().now());
  showNextFeature();

  // The shield's pictures announce the new level without telling it.
  Node& shield = find("shield");
  auto& level = shield.make<Text>(std::to_string(user().commander().level));
  TextStyle style = find<Text>("open_name").style();
  style.size = 110;
  style.outline = TextOutline{{42, 27, 8, 255}, 3};
  level.setStyle(style);
  level.setPosition({shield.size().width / 2, shield.size().height * 0.47f});
  // Designed for a number beside it.
  find("levelTitle").setPosition({find("roleTitle").position().x, find("levelTitle").position().y});

  // The backdrop carries all else and can't grow with the screen: others darken it and take the
  // tap, which goes on wherever it falls.
  find<ImageView>("bg").setPicture("");
  for (Panel*& panel : panels_) {
    panel = &make<Panel>();
    panel->onClick([this] { back(); });
  }
  panels_[0]->setFill(Color{0, 0, 0, 210});
  panels_[0]->setZ(-1);
  panels_[1]->setName("everywhere");
  leaveWhenRead(*this, kLevelToRead);
}

void RoleUpgradeDialog::fit() {
  BaseDialog::fit();
  find("bg").setScale(1);
  const Rect screen = Display::get().screen();
  for (Panel* panel : panels_) {
    panel->setPosition({screen.x, screen.y});
    panel->setSize({screen.width, screen.height});
  }
}

// The levels' awards have come already, and are told on the screen below.
void RoleUpgradeDialog::back() {
  close();
  toastAwards(awards_);
}

void RoleUpgradeDialog::showNextFeature() {
  const auto coming = unlocksToCome(tables(), user().commander().level);
  find("next_open_bg").setVisible(!coming.empty());
  if (coming.empty()) return;
  const Unlock& next = *coming.front();
  auto& name = find<Text>("open_name");
  name.setText(next.name);
  auto& level = find<Text>("open_level");
  level.setText("（" + std::to_string(next.level) + "级）");
  // Names of more than two characters push the level on.
  const float end = name.position().x + name.size().width;
  if (level.position().x < end) level.setPosition({end, level.position().y});
  auto& text = find<Text>("open_des");
  text.setText(next.introduction);
  text.setMaxWidth(find("next_open_bg").size().width - text.position().x - 8);
  find<Sprite>("open_icon").setPicture(next.picture());
}
