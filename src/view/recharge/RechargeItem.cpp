#include "view/recharge/RechargeItem.h"

#include "engine/Pictures.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/Recharge.h"
#include "view/style/Type.h"
#include "view/template/Parts.h"

namespace {

std::string numbered(const char* path, const std::string& number) {
  return path + number + ".png";
}

}  // namespace

void showRechargeItem(Node& card, const Product& product, std::function<void()> buy) {
  const bool first = diamondsFor(user().player(), product) > product.diamonds;
  const std::string diamonds = std::to_string(product.diamonds);
  auto& pack = card.find<Sprite>("diamond_icon");
  pack.setPicture(numbered("Resources/recharge/diamond_", product.picture));
  // Packs share their pictures: larger ones have more diamonds before them.
  const std::string more = numbered("Resources/recharge/more_", diamonds);
  if (pictures().has(more))
    pack.make<Sprite>(more).setPosition({pack.size().width / 2, pack.size().height / 2});
  // What is promised for the first time has been kept by then.
  TextStyle style = card.find<Text>("desTxt").style();
  style.size = 20;  // so that most of them need one line
  card.find<Text>("desTxt").setStyle(style);
  card.find<Text>("desTxt").setText(product.firstExtra && !first ? "立即获得" + diamonds + "钻石"
                                                                 : product.description);
  card.find<Text>("price").setText("￥" + std::to_string(product.yuan));
  card.find<Text>("tips").setText(product.ribbon);
  card.find("right_corner").setVisible(!product.ribbon.empty());
  auto& badge = card.find<Sprite>("left_corner");
  badge.setVisible(product.badge > 0);
  if (product.badge > 0) {
    badge.setPicture(numbered("Resources/recharge/corner_", std::to_string(product.badge)));
  }
  auto& face = card.find<ImageView>("bg");
  face.setPicture("Resources/common/bg/c_12.png");  // the frame covers it
  face.setTouchable(true);
  face.onClick(std::move(buy));

  Node& unit = card.find("diamond_txt");
  auto& amount = face.make<Text>();
  amount.setName("diamonds");
  amount.setStyle(type::heading(ink::kGold));
  amount.setText(diamonds);
  amount.setAnchor({1, 0.5f});
  amount.setPosition(unit.position() - Vec2{4, 0});
}
