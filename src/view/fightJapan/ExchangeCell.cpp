#include "view/fightJapan/ExchangeCell.h"

#include "engine/Sprite.h"
#include "engine/Text.h"
#include "view/common/AwardItem.h"

ExchangeCell::ExchangeCell(const std::vector<ExchangeItem>& goods)
    : BaseItem("view/fightJapan/ExchangeCell") {
  layout().setPosition({9, 7});  // its cards are narrower
  for (size_t i = 0; i < 2; ++i) {
    Node& card = find(i == 0 ? "item_1" : "item_2");
    card.setVisible(i < goods.size());
    if (i >= goods.size()) continue;
    const ExchangeItem& item = goods[i];
    auto& icon = card.find("itemNode").make<AwardItem>(item.offer.award.at(0));
    icon.setScale(0.9f);
    icon.setTouchable(false);  // the whole card sells it
    card.find<Text>("valueTxt").setText(std::to_string(item.offer.price.at(0).num));
    card.find("limited").setVisible(item.offer.most > 0);
    card.find("VIP_tqcz_0011_6").setScale({0.93f, 0.82f});  // within its frame
    card.find("soldOut").setVisible(item.soldOut);
    if (!item.soldOut) card.find<ImageView>("bg").onClick(item.tapped);
  }
}
