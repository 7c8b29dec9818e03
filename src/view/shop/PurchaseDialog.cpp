#include "view/shop/PurchaseDialog.h"

#include <algorithm>

#include "command/RefusalCommand.h"
#include "manager/Game.h"
#include "rules/Holdings.h"
#include "rules/Shortage.h"
#include "utils/AwardUtils.h"
#include "view/style/Type.h"

namespace {

int64_t held(const AwardEntry& thing) {
  return countOf(user().player(), thing, user().now());
}

int64_t affordable(const AwardEntry& price) {
  return price.num > 0 ? held(price) / price.num : INT64_MAX;
}

}  // namespace

PurchaseDialog::PurchaseDialog(const Goods& goods, std::function<void(int64_t count)> buy)
    : QuantityDialog("view/shop/PurchaseDialog", std::min(goods.most, affordable(goods.price))),
      price_(goods.price) {
  const AwardLook look = lookOf(goods.award);
  find<Text>("name").setMaxWidth(290);
  find<Text>("name").setText(look.name + (look.count > 1 ? "x" + std::to_string(look.count) : ""));
  find<Text>("possessNum").setText(std::to_string(held(goods.award)));
  find<Sprite>("priceIcon").setPicture(lookOf(price_).picture);
  find("priceIcon").setScale(coinScale);
  find<Button>("sureBtn").onClick([this, buy = std::move(buy)] {
    if (affordable(price_) < 1) {
      close();
      return showRefusal(shortOf(price_.type, price_.id));
    }
    const auto order = forOpener([buy, count = quantity()] { buy(count); });
    close();
    requests().agreed(order);
  });
  letType();
  choose(1);
}

void PurchaseDialog::showQuantity() {
  auto& total = find<Text>("totalPrice");
  total.setText(std::to_string(quantity() * price_.num));
  total.setTextColor(affordable(price_) < 1 ? ink::kRed : ink::kWhite);
}
