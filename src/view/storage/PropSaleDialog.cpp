#include "view/storage/PropSaleDialog.h"

#include "command/AwardCommand.h"
#include "manager/Game.h"
#include "rules/Holdings.h"

namespace {

int64_t held(ItemId item) {
  return amountOf(user().player(), AwardType::Item, int(item), 0);
}

}  // namespace

PropSaleDialog::PropSaleDialog(const ItemModel& item)
    : QuantityDialog("view/storage/PropSaleDialog", held(item.id)), item_(item) {
  find<Text>("name").setText(item.name);
  find<Text>("haveNum").setText(std::to_string(held(item.id)));
  find("Sprite_23").setScale(coinScale);
  find<Button>("sureBtn").onClick([this] {
    request_ = requests().send("item.sell", {{"item", item_.id}, {"count", quantity()}},
                               [this](const Reply& reply) {
                                 toastAwards(reply.awards());
                                 close();
                               });
  });
  choose(1);
}

void PropSaleDialog::showQuantity() {
  find<Text>("sellNum").setText(std::to_string(quantity()));
  find<Text>("priceNum").setText(std::to_string(quantity() * item_.price));
}
