#include "view/activity/RoomCell.h"

#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "model/RedDotModel.h"
#include "rules/Unlocks.h"
#include "view/Entrance.h"
#include "view/common/RedDot.h"
#include "view/style/Type.h"
#include "view/template/Parts.h"

namespace {

constexpr Size kShownCard{306, 504};
constexpr Vec2 kCorner{2.5f, 2};
constexpr Color kClosed{110, 110, 110}, kGround{34, 32, 24};

}  // namespace

RoomCell::RoomCell(const std::string& key, ModuleType module) : BaseItem("view/activity/RoomCell") {
  auto& picture = find<Sprite>("bg");
  picture.setPicture("Resources/activity/img_" + key + ".jpg");
  find<Sprite>("name").setPicture("Resources/activity/title_" + key + ".png");

  const Unlock* unlock = unlockOf(tables(), module);
  if (unlock && !unlock->isOpen(user().commander().level)) picture.setColor(kClosed);
  const auto attempts = attemptsLeft(module);
  auto& line = find<Text>("des_1");
  type::onPicture(line);
  line.setMaxWidth(picture.size().width - 20);
  line.setText(attempts ? "今日剩余 " + std::to_string(*attempts) + " 次" : statusOf(module));
  showRedDot(find("redDot"), [key] { return isLit(key); });

  // The design leaves the room below the picture empty, and the room behind would show through.
  auto& area = make<Panel>();
  area.setName(key);
  area.setPosition(kCorner);
  area.setSize(kShownCard);
  area.setFill(kGround);
  area.onClick([module] { openModule(module); });
  area.add(layout().detach()).setPosition({-kCorner.x, -kCorner.y});
  if (!unlock) return;
  auto& about = layout().make<Text>(unlock->introduction);
  about.setStyle(type::small(ink::kQuiet));
  about.setPosition({155, 82});
  about.setBox(Size{252, 84});
  about.setAlign(Align::Center, Align::Center);
}
