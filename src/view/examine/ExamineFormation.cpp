#include "view/examine/ExamineFormation.h"

#include <algorithm>

#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/EquipKind.h"
#include "rules/TankModel.h"
#include "utils/AwardUtils.h"
#include "utils/ColorMapUtil.h"
#include "utils/NumberText.h"
#include "utils/TankPictures.h"
#include "view/examine/ShowExamineEquipInfo.h"
#include "view/style/Type.h"
#include "view/template/Parts.h"
#include "widget/ViewStack.h"

namespace {

constexpr Vec2 kPlace{80, 286};  // the first of the formation's places, in the narrow frame
constexpr Vec2 kPlaceStep{122, 110};

Text& write(Node& parent, const std::string& words, const TextStyle& style, Vec2 place) {
  auto& text = parent.make<Text>();
  text.setStyle(style);
  text.setMaxWidth(300);
  text.setText(words);
  text.setAnchor({0, 0.5f});
  text.setPosition(place);
  return text;
}

}  // namespace

ExamineFormation::ExamineFormation(const Profile& profile)
    : BaseItem("view/examine/ExamineFormation"),
      tanks_(profile.tanks),
      shown_(find("frame1").make<Node>("shown")),
      places_(find("frame2").make<Node>("places")) {
  shown_.setZ(-1);
  find("equipListPanel_0").setVisible(!tanks_.empty());
  if (tanks_.empty()) {
    write(shown_, "还没有坦克上阵", type::text(), {190, 190});
  } else {
    choose(0);
  }
}

void ExamineFormation::choose(size_t chosen) {
  const Profile::Tank& tank = tanks_[chosen];
  const auto& model = tables().of<TankModel>().at(tank.tank);
  shown_.removeChildren();
  auto& picture = shown_.make<ImageView>();
  picture.setPosition({180, 170});
  picture.setSize({330, 200});
  fitPicture(picture, tankPicture(tank.tank));
  write(shown_, model.name, type::heading(colorOf(model.quality)), {24, 322}).setName("tankName");
  write(shown_, "Lv." + std::to_string(tank.level) + "    " + std::to_string(tank.star) + "星",
        type::text(), {24, 290});
  write(shown_, "战力 " + shortNumber(tank.power), type::text(ink::kGreen), {340, 322});
  int64_t all = 0;
  for (const Profile::Tank& other : tanks_) all += other.power;
  write(shown_, "总战力 " + shortNumber(all), type::text(ink::kGold), {340, 290});

  for (int part = 1; part <= 4; ++part) {
    const std::string number = std::to_string(part);
    auto& slot = find<Button>("equip_" + number);
    auto& icon = find<Sprite>("equip_icon_" + number);
    const auto worn = std::ranges::find_if(tank.equips, [&](const OwnedEquip& equip) {
      return int(tables().of<EquipKind>().at(equip.kind).part) == part;
    });
    const bool empty = worn == tank.equips.end();
    const AwardLook look = empty
                               ? AwardLook{.picture = "Resources/garage/equip_d" + number + ".png",
                                           .frame = "Resources/common/item/item_bg_1.png"}
                               : lookOf({1, AwardType::Equip, int(worn->kind)});
    slot.setPictures(look.frame, look.frame, look.frame);
    slot.setEnabled(!empty, "没有装备");
    icon.setPicture(look.picture);
    if (!empty) {
      slot.onClick(
          [piece = *worn, outfit = tank.equips] { openView<ShowExamineEquipInfo>(piece, outfit); });
    }
  }

  places_.removeChildren();
  for (size_t i = 0; i < tanks_.size(); ++i) {
    const int place = tanks_[i].place - 1;
    auto& card = places_.make<ImageView>();
    card.setName("place" + std::to_string(place + 1));
    card.setPicture("Resources/common/img/q.png");
    card.setSize({104, 104});
    card.setPosition(kPlace +
                     Vec2{kPlaceStep.x * float(place / 3), -kPlaceStep.y * float(place % 3)});
    card.onClick([this, i] { choose(i); });
    auto& icon = card.make<ImageView>();
    icon.setPosition({52, 52});
    icon.setSize({90, 90});
    fitPicture(icon, tankIcon(tanks_[i].tank));
    if (i == chosen) {
      auto& light = card.make<ImageView>();
      light.setPicture("Resources/common/img/xuanzhong.png");
      light.setSlice(Rect{60, 60, 290, 44});
      light.setPosition({52, 52});
      light.setSize({126, 126});
    }
  }
}
