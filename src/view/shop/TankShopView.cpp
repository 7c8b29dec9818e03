#include "view/shop/TankShopView.h"

#include <algorithm>
#include <cmath>

#include "command/AwardCommand.h"
#include "manager/Game.h"
#include "model/RedDotModel.h"
#include "rules/Tally.h"
#include "rules/shop/Shops.h"
#include "view/Alert.h"
#include "view/Entrance.h"
#include "view/common/RedDot.h"
#include "view/shop/TankShopCell.h"
#include "view/shop/TankShopTip.h"
#include "widget/Amount.h"
#include "widget/ViewStack.h"

namespace {

constexpr int kTanksInSight = 3;
constexpr float kStep = 332, kSwipe = 60;

const Entrance tankFactoryEntrance{ModuleType::TankFactory, [] { openView<TankShopView>(); }};

// The player has never had that tank, and has the iron for it.
bool couldBeNew(const Offer& offer) {
  const ShopVisit visit{tables(), user().player(), user().now()};
  return !hadTank(user().player(), TankId{offer.award.front().id}) &&
         !quote(visit, tankFactory, offer, 1).refusal;
}
const RedDotRule dots[] = {
    {"tank_factory",
     [] {
       return std::ranges::any_of(tankFactory.offers({tables(), user().player(), user().now()}),
                                  couldBeNew);
     }},
    {"mv_ta_factory", {"tank_factory"}},
};

}  // namespace

TankShopView::TankShopView()
    : BaseView("view/shop/TankShopView"),
      offers_(tankFactory.offers({tables(), user().player(), user().now()})),
      page_(find("panel").make<Node>("page")) {
  useHeader("Resources/shop/title_tanks.png");
  freeBackground("panel", "Resources/shop/zcgc_0004.jpg");
  auto& panel = find<Panel>("panel");
  panel.onTouch([this](const Touch& touch) {
    if (touch.phase != Touch::Phase::Ended) return;
    const float way = touch.position.x - touch.start.x;
    if (std::abs(way) > kSwipe) turnTo(first_ + (way < 0 ? kTanksInSight : -kTanksInSight));
  });
  page_.setPosition({540 - kTanksInSight * kStep / 2, 110});
  find<Button>("leftArrow").onClick([this] { turnTo(first_ - kTanksInSight); });
  find<Button>("rightArrow").onClick([this] { turnTo(first_ + kTanksInSight); });
  auto& jumpButton = find<Button>("rightEage");
  jumpButton.setPosition({845, 630});  // below the header
  jumpButton.onClick([this] { jump(); });
  changed_ = user().onChange([this] { showAll(); });
  const auto next = std::ranges::find_if(offers_, couldBeNew);
  if (next != offers_.end()) first_ = int(next - offers_.begin());
  showAll();
}

void TankShopView::showAll() {
  const auto show = [this](const char* text, AwardType type) {
    showWhole(find<Text>(text), user().amount(type), 88);
  };
  show("blueIron", AwardType::BlueIron);
  show("purpleIron", AwardType::PurpleIron);
  show("orangeIron", AwardType::OrangeIron);
  show("reputation", AwardType::Reputation);
  turnTo(first_);
}

void TankShopView::turnTo(int first) {
  const int last = std::max(0, int(offers_.size()) - kTanksInSight);
  first_ = std::clamp(first, 0, last);
  find("leftArrow").setVisible(first_ > 0);
  find("rightArrow").setVisible(first_ < last);
  page_.removeChildren();
  for (int i = 0; i < kTanksInSight && first_ + i < int(offers_.size()); ++i) {
    const Offer& offer = offers_[size_t(first_ + i)];
    auto& cell = page_.make<TankShopCell>(offer, [this, &offer] { askToBuy(offer); });
    cell.setName("tank" + std::to_string(i + 1));
    cell.setPosition({float(i) * kStep, 0});
    setRedDot(cell.find("exchangeBtn"), couldBeNew(offer));
  }
}

// To the first tank with the next price, and from the last price to the first.
void TankShopView::jump() {
  const auto& price = offers_[size_t(first_)].price;
  const auto other = std::find_if(offers_.begin() + first_, offers_.end(),
                                  [&](const Offer& offer) { return offer.price != price; });
  const int next = int(other - offers_.begin());
  turnTo(next <= int(offers_.size()) - kTanksInSight || first_ < int(offers_.size()) - kTanksInSight
             ? next
             : 0);
}

void TankShopView::askToBuy(const Offer& offer) {
  TankShopTip tip = tankShopTip(offer);
  openView<Alert>(Alert::Question{
      .text = {},
      .yes =
          [this, offer] {
            request_ = requests().send(
                "offer.buy",
                {{"shop", tankFactory.terms().name}, {"offer", offer.id}, {"price", offer.price}},
                [](const Reply& reply) { showAwards(reply.awards()); });
          },
      .title = "购买战车",
      .content = std::move(tip.content),
      .contentSize = tip.size});
}
