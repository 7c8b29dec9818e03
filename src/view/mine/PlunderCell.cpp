#include "view/mine/PlunderCell.h"

#include "engine/Sprite.h"
#include "engine/Text.h"
#include "rules/mine/Mine.h"
#include "utils/HeadPicture.h"
#include "utils/NumberText.h"
#include "view/style/Type.h"
#include "view/template/Parts.h"

PlunderCell::PlunderCell(const MineTarget& target, std::function<void()> raid)
    : BaseItem("view/mine/PlunderCell") {
  auto& stock = find<Text>("product");
  stock.setMaxWidth(92);
  stock.setText(std::to_string(target.stock));
  auto& coin = find("plunderBg").make<Sprite>("Resources/common/icon/coin/3.png");
  coin.setPosition({36, 280});
  coin.setScale(0.42f);
  find<Sprite>("mineIcon").setPicture(headPicture(target.head));
  find<Text>("userLevel").setText(std::to_string(target.level));
  find<Text>("userName").setMaxWidth(185);
  find<Text>("userName").setText(target.name);
  auto& power = find("plunderBg").make<Text>("战力 " + shortNumber(target.power), 20);
  power.setStyle(type::onPicture(type::small(colorOfOdds(target.odds))));
  power.setPosition({target.sameLegion ? 140.f : 105.5f, 101});
  find("mineIcon").setPosition({105.5, 184});  // above it
  find("revengeMark").setScale(0.66f);
  find("revengeMark").setPosition({178, 286});
  find("revengeMark").setVisible(target.revenge);
  find("legion_tip").setVisible(target.sameLegion);
  find<ImageView>("plunderBg").onClick(std::move(raid));
}
