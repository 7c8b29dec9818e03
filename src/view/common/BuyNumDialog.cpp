#include "view/common/BuyNumDialog.h"

#include <algorithm>

#include "manager/Game.h"
#include "view/common/DiamondDialog.h"
#include "widget/ViewStack.h"

BuyNumDialog::BuyNumDialog(int64_t price, const std::string& goods, std::function<void()> buy)
    : BaseDialog("widget/BuyNumDialog") {
  Node& panel = layout().find("panel");
  panel.find<Text>("Text_4_0").setText(std::to_string(price));
  panel.find<Text>("Text_4_2").setText(goods);

  // The question is a row of parts whose widths depend on price and goods.
  const char* const parts[] = {"Text_4",   "XL_15_7",  "Text_4_0",
                               "Text_4_1", "Text_4_2", "Text_4_2_0"};
  constexpr float kGap = 3;
  const auto widthOfAll = [&] {
    float width = -kGap;
    for (const char* part : parts) width += panel.find(part).size().width + kGap;
    return width;
  };
  const float wider = std::max(0.f, widthOfAll() + 60 - panel.find("borderImage").size().width);
  for (const char* face : {"Image_6", "borderImage", "Image_5"}) {
    const Size size = panel.find(face).size();
    panel.find(face).setSize({size.width + wider, size.height});
  }
  float x = (panel.size().width - widthOfAll()) / 2;
  for (const char* part : parts) {
    Node& node = panel.find(part);
    node.setPosition({x + node.size().width / 2, node.position().y});
    x += node.size().width + kGap;
  }

  panel.find<Button>("closeBtn").onClick([this] { close(); });
  panel.find<Button>("purchaseBtn").onClick([this, price, buy = forOpener(std::move(buy))] {
    close();
    if (user().amount(AwardType::Diamond) < price) {
      openView<DiamondDialog>();
    } else {
      Requests::agreed(buy);
    }
  });
}
