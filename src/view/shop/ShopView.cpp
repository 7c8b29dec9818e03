#include "view/shop/ShopView.h"

#include <algorithm>

#include "engine/Display.h"
#include "model/RedDotModel.h"
#include "view/Entrance.h"
#include "view/common/RedDot.h"
#include "view/shop/MenuCell.h"
#include "widget/ViewStack.h"

namespace {

constexpr Size kCard{445, 600};
constexpr Vec2 kDot{400, 530};
constexpr float kLeft = 36;  // left edge of a card's frame
constexpr float kMargin = 61;

const Entrance shopEntrance{ModuleType::Shop, [] { openView<ShopView>(); }};

struct Card {
  const char* picture;
  const char* name;
  ModuleType shop;
};
constexpr Card kCards[] = {
    {"Resources/shop/shop_1.jpg", "道具商店", ModuleType::PropShop},
    {"Resources/shop/shop_2.jpg", "坦克工厂", ModuleType::TankFactory},
    {"Resources/shop/shop_3.jpg", "黑市", ModuleType::BlackMarket},
};

}  // namespace

ShopView::ShopView() : BaseView("view/shop/ShopView"), cards_(find("list_con").make<ScrollView>()) {
  useHeader("Resources/shop/title.png");
  freeBackground("panel", "Resources/shop/zcgc_0001.jpg");
  cards_.setName("cards");
  cards_.setDirection(ScrollView::Direction::Horizontal);
  for (const auto& [picture, name, shop] : kCards) {
    auto& card =
        cards_.content().make<MenuCell>(picture, name, [shop = shop] { openModule(shop); });
    card.setName(picture == kCards[0].picture      ? "props"
                 : shop == ModuleType::TankFactory ? "tanks"
                                                   : "market");
    if (shop == ModuleType::TankFactory) {
      showRedDot(makeRedDot(card, kDot), [] { return isLit("tank_factory"); });
    }
  }
}

// The cards keep their size: a row that is wider than the screen scrolls from edge to edge.
void ShopView::fit() {
  BaseView::fit();
  const Rect screen = Display::get().screen();
  const float row = float(std::size(kCards)) * kCard.width;
  const float margin = std::max(kMargin, (screen.width - row) / 2);
  cards_.setPosition({screen.x - find("list_con").position().x, 0});
  cards_.setSize({screen.width, kCard.height});
  cards_.setInnerSize({row + 2 * margin, kCard.height});
  float x = margin - kLeft;
  for (const auto& card : cards_.content().children()) {
    card->setPosition({x, 0});
    x += kCard.width;
  }
}
