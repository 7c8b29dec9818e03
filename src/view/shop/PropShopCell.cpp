#include "view/shop/PropShopCell.h"

#include "utils/AwardUtils.h"
#include "utils/NumberText.h"
#include "view/style/Type.h"

PropShopCell::PropShopCell(const Offer& offer, std::function<void()> select)
    : BaseItem("view/shop/PropShopCell") {
  const AwardLook look = lookOf(offer.award.front());
  auto& frame = find<Sprite>("bg");
  frame.setPicture(look.frame);
  find<Sprite>("icon").setPicture(look.picture);
  find("vipExclusive").setVisible(offer.vip > 0);
  if (look.count > 1) {
    auto& count = frame.make<Text>();
    count.setStyle(type::onPicture(type::small()));
    count.setText(shortNumber(look.count));
    count.setAnchor({1, 0});
    count.setPosition({frame.size().width - 10, 5});
  }
  auto& area = make<Panel>();
  area.setSize({120, 120});
  area.onClick(std::move(select));
  setSelected(false);
}
