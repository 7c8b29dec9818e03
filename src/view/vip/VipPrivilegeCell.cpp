#include "view/vip/VipPrivilegeCell.h"

#include "manager/Game.h"
#include "rules/Recharge.h"
#include "view/common/AwardRow.h"
#include "view/common/Ground.h"
#include "view/common/RedDot.h"
#include "view/style/Type.h"

VipPrivilegeCell::VipPrivilegeCell(const VipLevel& level, std::function<void()> claim)
    : BaseItem("view/vip/VipPrivilegeCell") {
  const std::string number = std::to_string(level.id);
  find<Text>("title").setText("V" + number + "特权");
  find<Text>("award_title").setText("V" + number);
  find<Text>("priceLabel")
      .setText("累计充" + std::to_string(level.recharged / diamondsPerYuan) + "¥");

  const auto no = whyNotClaim(tables(), user().player(), vipGifts, level.id, user().now());
  find("getAwardBtn").setVisible(!no);
  setRedDot(find("getAwardBtn"), !no);
  find("drawIcon").setVisible(no == awardClaimed);
  find("priceLabel").setVisible(no && no != awardClaimed);
  find<Button>("getAwardBtn").onClick(std::move(claim));

  // Texts don't lie on the bare picture.
  addGround(layout(), {0, 0, 996, 147});
  addGround(layout(), {120, 160, 756, 270});

  Node& container = find("container");
  float top = 400;
  for (const std::string& privilege : level.privileges) {
    auto& line = container.make<Text>();
    line.setStyle(type::text());
    line.setMaxWidth(716);
    line.setText("· " + privilege);
    line.setAnchor({0, 0.5f});
    line.setPosition({140, top});
    top -= 40;
  }
  auto& gift = container.make<Node>("gift");
  gift.setPosition({109, 58});  // from where its title begins
  gift.setScale(0.9f);
  showAwardRow(gift, level.award);
}
