#include "view/template/OfferDialog.h"

#include <algorithm>
#include <stdexcept>

#include "command/AwardCommand.h"
#include "command/RefusalCommand.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/Holdings.h"
#include "rules/Texts.h"
#include "rules/TimedEvent.h"
#include "utils/AwardUtils.h"
#include "utils/ColorMapUtil.h"
#include "utils/NumberText.h"
#include "utils/TankPictures.h"
#include "utils/TipUtil.h"
#include "view/Alert.h"
#include "view/common/AwardItem.h"
#include "view/common/AwardRow.h"
#include "view/common/StandardButton.h"
#include "view/common/followTime.h"
#include "view/shop/PurchaseDialog.h"
#include "view/style/Type.h"
#include "view/template/Parts.h"
#include "widget/Amount.h"
#include "widget/ViewStack.h"

namespace {

const Shop& shopOf(const std::string& name) {
  if (const Shop* shop = Shop::find(name)) return *shop;
  throw std::logic_error("no shop is called " + name);
}

ShopVisit ownVisit() {
  return {tables(), user().player(), user().now()};
}

bool isTank(const Offer& offer) {
  return offer.award.size() == 1 && offer.award.front().type == AwardType::Tank;
}

// Why it can't be had yet, or how many are left.
std::string stateOf(const Offer& offer, const std::optional<int64_t>& left) {
  if (user().commander().level < offer.level) return std::to_string(offer.level) + "级可购买";
  if (user().commander().vip < offer.vip) return "VIP" + std::to_string(offer.vip) + "可购买";
  const std::string before =
      offer.oldPrice > 0 ? "原价" + shortNumber(offer.oldPrice) + "  " : std::string();
  if (offer.closed) {
    constexpr size_t kShort = 18;  // bytes: a longer reason leaves no room
    constexpr std::string_view kComma = "，";
    std::string why = resultMessage(tables(), *offer.closed);
    // Its end says what to do: "充值钻石不足，请先充值！"
    const size_t comma = why.rfind(kComma);
    if (why.size() > kShort && comma != why.npos) why.erase(0, comma + kComma.size());
    return why.size() > kShort ? why : before + why;
  }
  const auto limit = [&](const char* when, const char* word, int64_t count) {
    return before + when + (count > 0 ? word + std::to_string(count) : "已售罄");
  };
  // Of what everybody may have once, the stock tells more.
  if (offer.stock && (offer.most <= 1 || *offer.stock <= *left))
    return limit("全服", "剩余 ", *offer.stock);
  if (!left) return before;
  if (offer.renewal == Renewal::Daily) return limit("今日", "可购 ", *left);
  if (offer.renewal == Renewal::Monthly) return limit("本月", "可购 ", *left);
  return limit("", "限购 ", *left);
}

}  // namespace

const OfferCell::Shape OfferCell::cell{"view/template/OfferCell", {{230, 242}, {3, 3}}};
const OfferCell::Shape OfferCell::card{"view/template/OfferCard", {{230, 480}, {3, 3}}};
const OfferCell::Shape OfferCell::pack{"view/template/OfferRow", {{920, 120}, {0, 2}}};
const OfferCell::Shape OfferCell::poster{"view/template/OfferPoster", {{460, 480}, {2, 0}}};

const OfferCell::Shape& OfferCell::shapeFor(const std::vector<Offer>& offers) {
  const auto isPack = [](const Offer& offer) { return offer.award.size() > 1; };
  if (offers.size() <= 2 && std::ranges::all_of(offers, isTank)) return poster;
  const bool tells = std::ranges::any_of(offers, [](auto& offer) { return !offer.effect.empty(); });
  if (tells || std::ranges::any_of(offers, isPack)) return pack;
  return offers.size() <= 4 ? card : cell;
}

OfferCell::OfferCell(const Shop& shop, const Offer& offer, const Shape& shape,
                     std::function<void()> buy)
    : BaseItem(shape.layout) {
  const AwardLook look = lookOf(offer.award.front());
  const float width = &shape == &pack ? 256 : find("ground").size().width - 10;
  auto& name = find<Text>("name");
  name.setMaxWidth(width);
  name.setText(offer.name.empty() ? look.name : offer.name);
  if (&shape == &cell) breakName();
  name.setTextColor(colorOf(look.quality));
  if (&shape == &poster) {
    auto& tank = find<ImageView>("award");
    fitPicture(tank, tankPicture(TankId{offer.award.front().id}));
    tank.onClick([award = offer.award.front()] { openTip(award); });
  } else if (&shape == &pack) {
    showAwardRow(find("award"), offer.award, 4);
    find<Text>("effect").setText(offer.effect);
    if (!offer.effect.empty()) name.setPosition({name.position().x, find("award").position().y});
  } else {
    find("award").make<AwardItem>(offer.award.front());
  }

  const auto left = leftOf(ownVisit(), shop, offer);
  const bool gone = left && *left == 0;
  const bool early = user().commander().level < offer.level || user().commander().vip < offer.vip;
  const bool closed = early || offer.closed;
  const std::string tenths = offer.tenths();
  find("discount").setVisible(!tenths.empty());
  find<Text>("tenths").setText(tenths + "折");
  auto& state = find<Text>("limit");
  state.setMaxWidth(width);
  state.setText(stateOf(offer, left));
  // A second tank of a kind is only good for scrap.
  if (isTank(offer) && !gone && !closed && countOf(user().player(), offer.award.front(), 0) > 0) {
    state.setText("已拥有");
    state.setTextColor(ink::kGreen);
  }
  find("soldOut").setVisible(gone && !closed);
  if (gone) find("award").setOpacity(110);
  showPrice(find("buyBtn/price"), offer.price);
  auto& button = find<Button>("buyBtn");
  button.setEnabled(!gone && !closed, early          ? state.text()
                                      : offer.closed ? wordsOf(offer.closed)
                                                     : wordsOf(soldOut));
  button.onClick(std::move(buy));
}

// A long name takes a line for the set and one for the piece: "先锋·APDS脱壳穿甲弹".
void OfferCell::breakName() {
  constexpr std::string_view kDot = "·";
  auto& name = find<Text>("name");
  std::string words = name.text();
  const size_t dot = words.find(kDot);
  if (dot == words.npos) return;
  name.setText(words.replace(dot, kDot.size(), "\n"));
  TextStyle smaller = name.style();
  smaller.size = 20;
  name.setStyle(smaller);
  name.setAlign(Align::Center, Align::Center);
  name.setPosition(name.position() - Vec2{0, 12});
  find("award").setScale(0.72f);
  find("award").setPosition(find("award").position() - Vec2{0, 12});
  find("discount").setPosition({194, 134});
}

OfferDialog::OfferDialog(Look look)
    : BaseDialog("view/template/OfferDialog"), look_(std::move(look)), shop_(shopOf(look_.shop)) {
  if (look_.act)
    blueButton(*this, look_.action, look_.act);
  else
    find("hint").setPosition({924, find("hint").position().y});
  useFrame(1, look_.title);
  useMaterial(Material::Wood);
  closeOutside();
  if (look_.tabs.empty()) {
    show();
  } else {
    tabs_.makeRow(find("tabs"), TabButton::Width::Narrow, look_.tabs);
    tabs_.select(0);
  }
  following_ = followTime([this] { show(); });
  const bool isShared = std::ranges::any_of(shop_.offers(ownVisit()),
                                            [](auto& offer) { return offer.stock.has_value(); });
  if (isShared) requests().tell("state.refresh");  // what others have bought
}

void OfferDialog::show() {
  std::string time;
  if (const TimedEvent* event = shop_.terms().event) {
    const auto run = event->run(tables(), user().player(), user().now());
    time = run ? "  剩余 " + timeLeftText(run->end - user().now()) : "  活动已结束";
  }
  find<Text>("hint").setText(look_.hint + time);
  offers_ = shop_.offers(ownVisit());
  if (!look_.tabs.empty())
    std::erase_if(offers_, [&](const Offer& offer) { return offer.group != tabs_.selected(); });
  const auto& shape = OfferCell::shapeFor(offers_);
  if (shape_ != &shape) {
    if (list_) list_->clear();
    shape_ = &shape;
    list_.emplace(find<ScrollView>("list"), shape.cell, [this](int row) {
      const Offer& offer = offers_[size_t(row)];
      auto item = std::make_unique<OfferCell>(shop_, offer, *shape_, [this, offer] { buy(offer); });
      setMaterial(*item, material());
      return item;
    });
  }
  list_->show(int(offers_.size()));
  showPurses();
}

// What the player has of each currency that is asked for.
void OfferDialog::showPurses() {
  std::vector<AwardEntry> coins;
  for (const Offer& offer : offers_) {
    for (const AwardEntry& price : offer.price) {
      const bool known = std::ranges::any_of(coins, [&](const AwardEntry& coin) {
        return coin.type == price.type && coin.id == price.id;
      });
      if (!known) coins.push_back(price);
    }
  }
  if (!look_.tabs.empty() && coins.size() > 1) coins.resize(1);  // the tabs need the room
  Node& first = find("purse");
  first.setVisible(!coins.empty());
  const float width = coins.size() > 3 ? 180 : 200;  // the hint needs its room
  for (size_t i = 0; i < coins.size(); ++i) {
    if (i > purses_.size()) {
      const LayoutResult other = createLayout("view/template/OfferDialog");
      Node& purse = find("panel").add(other.root->find("purse").detach());
      purse.setPosition(first.position() + Vec2{float(i) * (width + 12), 0});
      purses_.push_back(&purse);
    }
    Node& purse = i == 0 ? first : *purses_[i - 1];
    purse.setSize({width, purse.size().height});
    const AwardEntry& coin = coins[i];
    auto& icon = purse.find<ImageView>("coin");
    const Picture* before = icon.picture();
    icon.setPicture(isResource(coin.type) ? coinPicture(coin.type) : lookOf(coin).picture);
    auto& owned = purse.find<Text>("owned");
    if (icon.picture() != before) owned.removeChildren();  // another coin's amount doesn't count
    showAmount(owned, amountOf(user().player(), coin.type, coin.id, user().now()));
  }
  for (size_t i = 0; i < purses_.size(); ++i) purses_[i]->setVisible(i + 1 < coins.size());
}

void OfferDialog::buy(const Offer& offer) {
  const auto send = [this, offer](int64_t count) {
    const AwardList price = quote(ownVisit(), shop_, offer, count).price;
    request_ = requests().send(
        "offer.buy",
        {{"shop", look_.shop}, {"offer", offer.id}, {"count", count}, {"price", price}},
        [toasts = look_.toasts](const Reply& reply) {
          toasts ? toastAwards(reply.awards()) : showAwards(reply.awards());
        },
        // What the dialog shows may be out of date: others buy as well.
        [](Refusal) { requests().tell("state.refresh"); });
  };
  // A pack, or what has several prices, is bought piece by piece.
  if (offer.award.size() > 1 || offer.price.size() != 1) return send(1);
  openView<PurchaseDialog>(
      PurchaseDialog::Goods{.award = offer.award.front(),
                            .price = offer.price.front(),
                            .most = leftOf(ownVisit(), shop_, offer).value_or(mostAtOnce)},
      send);
}
