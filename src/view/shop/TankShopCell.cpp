#include "view/shop/TankShopCell.h"

#include "manager/Game.h"
#include "rules/Holdings.h"
#include "rules/TankModel.h"
#include "utils/AwardUtils.h"
#include "utils/TipUtil.h"
#include "view/achievement/CommentDialog.h"
#include "view/common/TankItem.h"
#include "view/style/Type.h"
#include "view/template/Parts.h"
#include "widget/ViewStack.h"

TankShopCell::TankShopCell(const Offer& offer, std::function<void()> exchange)
    : BaseItem("view/shop/TankShopCell") {
  const AwardEntry tank = offer.award.front();
  auto& card = layout().make<TankItem>(TankId{tank.id});
  card.setPosition({166, 312});
  card.setScale(1.3f);
  auto& face = card.find<ImageView>("fatherSprite");
  face.setTouchable(true);
  face.onClick([tank] { openTip(tank); });

  const auto& model = tables().of<TankModel>().at(TankId{tank.id});
  auto& kind = make<Text>(model.nation + " · " + nameOf(model.type), 20);
  kind.setTextColor(ink::kQuiet);
  kind.setPosition({166, 188});

  const bool forReputation = offer.price.size() > 1;
  find("price_node_1").setVisible(!forReputation);
  find("price_node_3").setVisible(forReputation);
  const auto showPrice = [this](const char* text, const AwardEntry& price) {
    find<Text>(text).setText(std::to_string(price.num));
    if (user().amount(price.type) < price.num) find<Text>(text).setTextColor(ink::kRed);
  };
  if (forReputation) {
    showPrice("orange_iron_num", offer.price[0]);
    showPrice("reputation_num", offer.price[1]);
  } else {
    showPrice("price", offer.price[0]);
    find<Sprite>("priceIcon").setPicture(coinPicture(offer.price[0].type));
  }
  auto& reviews = find<Widget>("commentBtn");
  reviews.setZ(1);  // over the corner of the tank's card
  reviews.onClick([tank] { openView<CommentDialog>(TankId{tank.id}); });
  if (countOf(user().player(), tank, 0) > 0) {
    auto& owned = make<Text>();
    owned.setStyle(type::onPicture(type::small(ink::kGreen)));
    owned.setText("已拥有");
    owned.setPosition({56, 388});
  }
  find<Button>("exchangeBtn").onClick(std::move(exchange));
}
