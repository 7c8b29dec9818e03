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
  float x = -kLeft;
  for (const auto& [picture, name, shop] : kCards) {
    auto& card =
        cards_.content().make<MenuCell>(picture, name, [shop = shop] { openModule(shop); });
    card.setName(picture == kCards[0].picture      ? "props"
                 : shop == ModuleType::TankFactory ? "tanks"
                                                   : "market");
    card.setPosition({x, 0});
    if (shop == ModuleType::TankFactory) {
      showRedDot(makeRedDot(card, kDot), [] { return isLit("tank_factory"); });
    }
    x += kCard.width;
  }
}

// The row of cards uses the whole width of the screen, and stands in its middle where it fits.
void ShopView::fit() {
  BaseView::fit();
  const Rect screen = Display::get().screen();
  const float all = float(std::size(kCards)) * kCard.width;
  const float scale = std::clamp(screen.width / all, 0.8f, 1.f);  // all of them, if that is enough
  const float width = std::min(all, screen.width / scale);
  cards_.setScale(scale);
  cards_.setPosition({screen.x + (screen.width - width * scale) / 2 - find("list_con").position().x,
                      kCard.height * (1 - scale) / 2});
  cards_.setSize({width, kCard.height});
  cards_.setInnerSize({all, kCard.height});
}
