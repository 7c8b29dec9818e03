#include "view/recharge/ShowDialog.h"

#include "rules/Recharge.h"
#include "view/Alert.h"
#include "widget/ViewStack.h"

void askTestStore(const Product& product, std::function<void()> paid) {
  openView<Alert>(Alert::Question{
      .text = "这是测试商店，不会产生任何扣费。\n商品：" + std::to_string(product.diamonds) +
              "钻石" + (product.card ? "和" + product.ribbon : "") + "\n标价：￥" +
              std::to_string(product.yuan),
      .yes = std::move(paid),
      .title = "测试商店",
      .confirm = "确认购买",
  });
}
