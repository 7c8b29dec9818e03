#include "view/fightJapan/ExchangeDialog.h"

#include "command/AwardCommand.h"
#include "command/RefusalCommand.h"
#include "manager/Game.h"
#include "rules/Texts.h"
#include "rules/modes/ExpeditionShop.h"
#include "utils/AwardUtils.h"
#include "view/Alert.h"
#include "view/fightJapan/ExchangeCell.h"
#include "widget/Amount.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

constexpr int kInColumn = 2, kColumns = 3;  // visible at once
constexpr int kTooFewCoins = 13028, kQuestion = 13029;
constexpr Rect kList{-402, -205, 804, 399};  // between the arrows
constexpr float kSide = 90;

const WayOut whisky{shortOf(AwardType::Whisky), [] {
                      offerSource(AwardType::Whisky, ModuleType::Expedition, "远征商店有售",
                                  [] { openView<ExchangeDialog>(); });
                    }};
const WayOut coins{
    shortOf(AwardType::ExpeditionCoin),
    [] { offerSource(AwardType::ExpeditionCoin, ModuleType::Expedition, "抗日远征可以赢取"); }};

ShopVisit visit() {
  return {tables(), user().player(), user().now()};
}

}  // namespace

ExchangeDialog::ExchangeDialog()
    : BaseDialog("view/fightJapan/ExchangeDialog"),
      list_(find("container"), kList, {.size = ExchangeCell::size},
            [this](int column) {
              std::vector<ExchangeItem> goods;
              for (size_t i = size_t(column) * kInColumn;
                   i < offers_.size() && goods.size() < kInColumn; ++i) {
                const Offer& offer = offers_[i];
                goods.push_back({.offer = offer,
                                 .soldOut = leftOf(visit(), expeditionShop, offer) == 0,
                                 .tapped = [this, offer] { askToBuy(offer); }});
              }
              return std::make_unique<ExchangeCell>(goods);
            }),
      changed_(user().onChange([this] { show(); })) {
  list_.scroll().setDirection(ScrollView::Direction::Horizontal);
  scrolled_ = list_.scroll().onScroll([this] {
    const ScrollView& scroll = list_.scroll();
    const float end = scroll.innerSize().width - scroll.size().width;
    find("toLeft").setVisible(scroll.offset().x > 1);
    find("toRight").setVisible(scroll.offset().x < end - 1);
  });
  const auto side = [this](const char* name, float x, int way) {
    auto& panel = find<Panel>(name);
    panel.onClick([this, way] { page(way); });
    // Designed up to the edges of the screen, where the frame doesn't reach.
    panel.setSize({kSide, panel.size().height});
    panel.setPosition({x, panel.position().y});
  };
  side("Panel_1", kList.x - kSide, -1);
  side("Panel_1_0", kList.x + kList.width, 1);
  find("toLeft").setVisible(false);
  useFrame(1, "Resources/fight_japan/shop.png");
  useMaterial(Material::Wood);
  closeOutside();
  show();
}

void ExchangeDialog::show() {
  offers_ = expeditionShop.offers(visit());
  showWhole(find<Text>("coinTxt"), user().amount(AwardType::ExpeditionCoin), 120);
  list_.show(int(offers_.size() + kInColumn - 1) / kInColumn);
}

void ExchangeDialog::page(int way) {
  list_.scroll().scrollBy({float(way * kColumns) * ExchangeCell::size.width, 0});
}

void ExchangeDialog::askToBuy(const Offer& offer) {
  const Quote asked = quote(visit(), expeditionShop, offer, 1);
  if (asked.refusal == shortOf(AwardType::ExpeditionCoin)) {
    return toast(clientText(tables(), kTooFewCoins));
  }
  openView<Alert>(Alert::Question{
      .text = "花费" + std::to_string(offer.price.at(0).num) + "远征币\n购买" + offer.name + "×" +
              std::to_string(offer.award.at(0).num) + "？\n" + descriptionOf(offer.award.at(0)),
      .yes =
          [this, id = offer.id] {
            request_ = requests().send(
                "offer.buy", {{"shop", expeditionShop.terms().name}, {"offer", id}, {"count", 1}},
                [](const Reply& reply) { toastAwards(reply.awards()); });
          },
      .title = clientText(tables(), kQuestion)});
}
