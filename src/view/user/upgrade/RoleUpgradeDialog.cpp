#include "view/user/upgrade/RoleUpgradeDialog.h"

#include <algorithm>

#include "command/AwardCommand.h"
#include "engine/Display.h"
#include "engine/Ticker.h"
#include "manager/Game.h"
#include "rules/Unlocks.h"
#include "view/user/upgrade/UpgradeInfoCell.h"
#include "widget/ViewStack.h"

namespace {

constexpr float kArriving = 1.1f;  // seconds
constexpr float kDoors = 0.4f;     // those after a battle would hide the beginning

constexpr SprayLook kStampSparks{.count = 36,
                                 .reach = 420,
                                 .rise = -80,
                                 .first = 0.9f,
                                 .color = {255, 214, 120},
                                 .isStreak = true};

}  // namespace

RoleUpgradeDialog::RoleUpgradeDialog(const Commander& before)
    : BaseDialog("view/user/upgrade/RoleUpgradeDialog"),
      sparks_(find("bg").make<Spray>(kStampSparks)) {
  for (int level = before.level + 1; level <= user().commander().level; ++level)
    ::add(awards_, tables().of<LevelRow>().at(level).award);
  find("info").make<UpgradeInfoCell>(before, user().commander(), user().now());
  showNextFeature();

  // The shield's pictures announce the new level without telling it.
  Node& shield = find("shield");
  auto& level = shield.make<Text>(std::to_string(user().commander().level));
  level_ = &level;
  sparks_.setPosition(shield.position());
  TextStyle style = find<Text>("open_name").style();
  style.size = 110;
  style.outline = TextOutline{{42, 27, 8, 255}, 3};
  level.setStyle(style);
  level.setPosition({shield.size().width / 2, shield.size().height * 0.47f});

  // The backdrop carries all else and can't grow with the screen: others darken it and take the
  // tap, which goes on wherever it falls.
  find<ImageView>("bg").setPicture("");
  for (Panel*& panel : panels_) {
    panel = &make<Panel>();
    panel->onClick([this] { goOn(); });
  }
  panels_[0]->setFill(Color{0, 0, 0, 235});
  panels_[0]->setZ(-1);
  panels_[1]->setName("everywhere");
  const float wait = views().notices().lookFor("SceneTransition") ? kDoors : 0;
  arrive(0);
  arriving_ = ticker().animate(
      wait + kArriving,
      [this, wait](float t) { arrive(std::max(0.f, t * (wait + kArriving) - wait)); },
      [this] { arriving_.end(); });
}

// A tap that was still meant for the screen below only shows everything.
void RoleUpgradeDialog::goOn() {
  if (!arriving_) return back();
  arriving_.end();
  arrive(kArriving);
}

// The shield comes down like a stamp, the new number leaps out of it, then its gains follow.
void RoleUpgradeDialog::arrive(float seconds) {
  const float fall = part(seconds, 0, 0.25f), after = seconds - 0.25f;
  find("shield").setScale(1 + 1.4f * (1 - fall * fall));
  find("shield").setOpacity(uint8_t(255 * fall));
  sparks_.show(after);
  level_->setScale(easeOutBack(part(after, 0.05f, 0.3f)));
  for (const char* title : {"roleTitle", "levelTitle", "arrow"})
    find(title).setOpacity(uint8_t(255 * part(after, 0, 0.15f)));
  find("info").setOpacity(uint8_t(255 * part(after, 0.25f, 0.2f)));
  for (const char* last : {"next_open_bg", "txtContinue"})
    find(last).setOpacity(uint8_t(255 * part(after, 0.45f, 0.2f)));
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
