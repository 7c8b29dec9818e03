#include "view/recharge/RechargeView.h"

#include "manager/Game.h"
#include "rules/Recharge.h"
#include "view/Entrance.h"
#include "view/recharge/RechargeItem.h"
#include "view/vip/VipProgress.h"
#include "widget/ViewStack.h"

namespace {

constexpr Size kColumn{300, 456};
constexpr int kInSight = 3;

const Entrance entrance{ModuleType::Recharge, [] { openView<RechargeView>(); }};

class RechargeCell : public BaseItem {
 public:
  RechargeCell() : BaseItem("view/recharge/RechargeCell") {}
};

}  // namespace

RechargeView::RechargeView()
    : BaseView("view/recharge/RechargeView"), list_(find("lsitNode").make<ScrollView>()) {
  useHeader("Resources/recharge/title.png");
  list_.setName("list");
  list_.setDirection(ScrollView::Direction::Horizontal);
  list_.setSize({kInSight * kColumn.width, kColumn.height});
  list_.setPosition({-list_.size().width / 2, -list_.size().height / 2});
  for (const auto& [arrow, way] : {std::pair{"toLeft", -1}, std::pair{"toRight", 1}}) {
    auto& image = find<ImageView>(arrow);
    image.setTouchable(true);
    image.onClick([this, way = way] { turn(way); });
  }
  find<Button>("privilegeBtn").onClick([this] {
    openOrReturn(*this, "VipPrivilegeView", ModuleType::Vip);
  });
  scrolled_ = list_.onScroll([this] { turn(0); });
  changed_ = user().onChange([this] { showAll(); });
  showAll();
  turn(0);
}

void RechargeView::showAll() {
  showVipProgress(layout(), "本级内已充值     ");
  const auto& products = catalogue(tables()).rows();
  list_.content().removeChildren();
  list_.setInnerSize({float((products.size() + 1) / 2) * kColumn.width, kColumn.height});
  for (size_t i = 0; i < products.size(); i += 2) {
    auto& cell = list_.content().make<RechargeCell>();
    cell.setName("column" + std::to_string(i / 2 + 1));
    cell.setPosition({float(i / 2) * kColumn.width + 11, 0});
    for (size_t card = 0; card < 2; ++card) {
      Node& item = cell.find(card == 0 ? "item_1" : "item_2");
      item.setVisible(i + card < products.size());
      if (!item.visible()) continue;
      const Product& product = products[i + card];
      showRechargeItem(item, product, [this, &product] { service_.buy(product); });
    }
  }
}

void RechargeView::turn(int columns) {
  if (columns) list_.scrollBy({float(columns) * kColumn.width, 0});
  const float end = list_.innerSize().width - list_.size().width;
  find("toLeft").setVisible(list_.offset().x > 1);
  find("toRight").setVisible(list_.offset().x < end - 1);
}
