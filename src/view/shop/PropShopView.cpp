#include "view/shop/PropShopView.h"

#include <algorithm>

#include "command/AwardCommand.h"
#include "command/RefusalCommand.h"
#include "manager/Game.h"
#include "rules/EquipKind.h"
#include "rules/Items.h"
#include "rules/Texts.h"
#include "rules/garage/Alloy.h"
#include "rules/modes/Trials.h"
#include "rules/shop/Shops.h"
#include "utils/AwardUtils.h"
#include "utils/ColorMapUtil.h"
#include "utils/NumberText.h"
#include "utils/TipUtil.h"
#include "view/Alert.h"
#include "view/Entrance.h"
#include "view/activity/MoreAttempts.h"
#include "view/common/VipNode.h"
#include "view/shop/PropShopCell.h"
#include "view/shop/PurchaseDialog.h"
#include "view/storage/PropUseDialog.h"
#include "view/style/Type.h"
#include "view/template/Parts.h"
#include "view/vip/VipPrivilegeView.h"
#include "widget/Amount.h"
#include "widget/ViewStack.h"

namespace {

constexpr Size kCell{130, 130};
constexpr int kInSight = 7;
constexpr AwardType kPurse[] = {AwardType::BlueIron, AwardType::PurpleIron, AwardType::Diamond};

const Entrance propShopEntrance{ModuleType::PropShop, [] { openView<PropShopView>(); }};

ShopVisit visit() {
  return {tables(), user().player(), user().now()};
}

bool brings(const AwardEntry& goods, AwardType wanted) {
  if (goods.type == wanted) return true;
  if (isAlloy(wanted)) return bringAlloys(tables(), goods);
  if (goods.type != AwardType::Item) return false;
  const auto content = contentOf(tables(), tables().of<ItemModel>().at(ItemId{goods.id}));
  const AwardList& gives = content.certain.empty() ? content.oneOf : content.certain;
  return gives.size() == 1 && gives.front().type == wanted;
}

// Some goods can be bought long before there is a use for them.
std::string whenUseful(const AwardEntry& goods) {
  constexpr std::pair<AwardType, ModuleType> kUses[] = {
      {AwardType::TechBook, ModuleType::Technology},
      {AwardType::AdvanceMaterial, ModuleType::Advance},
      {AwardType::AttackAlloy, ModuleType::Alloy},
      {AwardType::SoulFragment, ModuleType::WarSoul}};
  for (const auto& [content, use] : kUses) {
    if (brings(goods, content)) return whenOpened(use);
  }
  return "";
}

size_t goodsWith(const std::vector<Offer>& offers, AwardType wanted) {
  const auto found = std::ranges::find_if(
      offers, [&](const Offer& offer) { return brings(offer.award.front(), wanted); });
  return found == offers.end() ? 0 : size_t(found - offers.begin());
}

// What players are short of may lie in a box that they haven't opened yet.
bool offerBox(AwardType wanted) {
  for (const ItemModel& item : tables().of<ItemModel>()) {
    if (!brings({1, AwardType::Item, int(item.id)}, wanted)) continue;
    if (whyNotUse(user().player(), item, 1)) continue;
    confirm(resultMessage(tables(), shortOf(wanted)) + "，仓库里有" + item.name + "，是否打开？",
            [&item] { openView<PropUseDialog>(item); });
    return true;
  }
  return false;
}

// Leads players who are short of something to the goods that bring it.
template <AwardType wanted>
void offerGoods() {
  if (offerBox(wanted)) return;
  offerSource(wanted, ModuleType::PropShop, "道具商店有售", [] { openView<PropShopView>(wanted); });
}
const WayOut silver{shortOf(AwardType::Silver), offerGoods<AwardType::Silver>};
const WayOut cards{shortOf(AwardType::TankExpCard), offerGoods<AwardType::TankExpCard>};
const WayOut material{shortOf(AwardType::AdvanceMaterial), offerGoods<AwardType::AdvanceMaterial>};

// The soul road brings more fragments than the shop, and asks for no diamonds.
void offerFragments() {
  constexpr AwardType wanted = AwardType::SoulFragment;
  if (!hasAttempt(user().get<SoulRoad>().attempts, soulRoadTerms)) return offerGoods<wanted>();
  if (offerBox(wanted)) return;
  offerSource(wanted, ModuleType::SoulRoad, "军魂之路可以赢取");
}
const WayOut fragments{shortOf(AwardType::SoulFragment), offerFragments};

// Refined iron comes from spare tanks.
template <AwardType iron>
void offerDecomposition() {
  if (offerBox(iron)) return;
  offerSource(iron, ModuleType::Decomposition, "分解多余的战车可获得精铁");
}
const WayOut blue{shortOf(AwardType::BlueIron), offerDecomposition<AwardType::BlueIron>};
const WayOut purple{shortOf(AwardType::PurpleIron), offerDecomposition<AwardType::PurpleIron>};
const WayOut orange{shortOf(AwardType::OrangeIron), offerDecomposition<AwardType::OrangeIron>};

}  // namespace

PropShopView::PropShopView(AwardType wanted)
    : BaseView("view/shop/PropShopView"),
      offers_(propShop.offers(visit())),
      strip_(find("panel").make<ScrollView>()),
      limit_(find("panel").make<Text>()) {
  useHeader("Resources/shop/title_props.png");
  freeBackground("panel", "Resources/shop/zcgc_0001.jpg");
  find<Panel>("panel").setTouchable(true);  // the hub lies behind
  strip_.setName("strip");
  strip_.setDirection(ScrollView::Direction::Horizontal);
  strip_.setPosition({540 - kInSight * kCell.width / 2, 460});
  strip_.setSize({kInSight * kCell.width, kCell.height});
  strip_.setInnerSize({float(offers_.size()) * kCell.width, kCell.height});
  for (size_t i = 0; i < offers_.size(); ++i) {
    auto& cell = strip_.content().make<PropShopCell>(offers_[i], [this, i] { select(i); });
    cell.setName("goods" + std::to_string(i + 1));
    cell.setPosition({float(i) * kCell.width + 5, 8});
    cells_.push_back(&cell);
  }
  limit_.setName("limit");
  limit_.setStyle(type::small(ink::kGreen));
  limit_.setAnchor({0.5f, 0});
  limit_.setPosition({866, 254});

  find("panel").make<VipNode>(0).setPosition({800, 318});

  auto& tip = find("propBG").make<Panel>();
  tip.setName("tip");
  tip.setSize(find("propBG").size());
  tip.onClick([this] { openTip(offers_[selected_].award.front()); });
  find<Button>("leftArrow").onClick([this] { turn(-kInSight); });
  find<Button>("rightArrow").onClick([this] { turn(kInSight); });
  find<Button>("buyBtn").onClick([this] { buy(); });
  scrolled_ = strip_.onScroll([this] { turn(0); });
  changed_ = user().onChange([this] {
    showPurse();
    showSelected();
  });
  showPurse();
  select(goodsWith(offers_, wanted));
  strip_.scrollTo({float(selected_ / kInSight * kInSight) * kCell.width, 0});
  turn(0);
}

void PropShopView::showPurse() {
  showWhole(find<Text>("blueIron"), user().amount(AwardType::BlueIron), 88);
  showWhole(find<Text>("purpleIron"), user().amount(AwardType::PurpleIron), 88);
  showWhole(find<Text>("diamond"), user().amount(AwardType::Diamond), 88);
}

void PropShopView::select(size_t goods) {
  selected_ = goods;
  for (size_t i = 0; i < cells_.size(); ++i) cells_[i]->setSelected(i == goods);
  showSelected();
}

void PropShopView::showSelected() {
  const Offer& offer = offers_[selected_];
  const AwardEntry& award = offer.award.front();
  const AwardLook look = lookOf(award);
  find<Sprite>("propBG").setPicture(look.frame);
  find<Sprite>("propIcon").setPicture(look.picture);
  auto& name = find<Text>("propName");
  name.setText(look.name + (look.count > 1 ? " x" + std::to_string(look.count) : ""));
  name.setTextColor(colorOf(look.quality));
  find<Text>("propDesc").setText(descriptionOf(award));

  const bool isEquip = award.type == AwardType::Equip;
  find("equipLevel").setVisible(isEquip);
  find("equipProperty").setVisible(isEquip);
  if (isEquip) {
    const auto& kind = tables().of<EquipKind>().at(EquipId{award.id});
    find<Text>("equipLevel").setText("装备等级：0");
    find<Text>("equipProperty").setText(gainText(attributeOf(kind.part), kind.initial));
  }

  const AwardEntry& price = offer.price.front();
  find("panel").find<Sprite>("priceIcon").setPicture(coinPicture(price.type));
  find("panel").find<Sprite>("priceIcon").setScale(0.5f);
  find<Text>("price").setText(std::to_string(price.num));

  auto& vip = find<Sprite>("vip_icon");
  vip.setVisible(offer.vip > 0);
  showVipLevel(vip, offer.vip);
  const auto left = leftOf(visit(), propShop, offer);
  const bool closed = user().commander().vip < offer.vip;
  std::string note = closed       ? "VIP" + std::to_string(offer.vip) + "专享"
                     : !left      ? ""
                     : *left == 0 ? "今日已售罄"
                                  : "今日还可购买" + std::to_string(*left) + "次";
  if (std::ranges::find(kPurse, price.type) == std::end(kPurse))
    note = "现有" + shortNumber(user().amount(price.type)) + lookOf(price).name + "\n" + note;
  const std::string later = whenUseful(award);
  limit_.setText(later.empty() || note.empty() ? later + note : later + "\n" + note);
  limit_.setTextColor(later.empty() ? ink::kGreen : ink::kRed);
  find<Button>("buyBtn").setEnabled(closed || !left || *left > 0, "今日已售罄");
}

void PropShopView::turn(int cells) {
  if (cells) strip_.scrollBy({float(cells) * kCell.width, 0});
  const float end = strip_.innerSize().width - strip_.size().width;
  find("leftArrow").setVisible(strip_.offset().x > 1);
  find("rightArrow").setVisible(strip_.offset().x < end - 1);
}

void PropShopView::buy() {
  const Offer& offer = offers_[selected_];
  if (user().commander().vip < offer.vip) {
    return confirm("该商品为VIP" + std::to_string(offer.vip) + "专享，是否查看VIP特权？",
                   [level = offer.vip] {
                     if (mayEnter(ModuleType::Vip)) openView<VipPrivilegeView>(level);
                   });
  }
  const PurchaseDialog::Goods goods{.award = offer.award.front(),
                                    .price = offer.price.front(),
                                    .most = leftOf(visit(), propShop, offer).value_or(mostAtOnce)};
  openView<PurchaseDialog>(goods, [this, offer](int64_t count) {
    const AwardList price = quote(visit(), propShop, offer, count).price;
    request_ = requests().send(
        "offer.buy",
        {{"shop", propShop.terms().name}, {"offer", offer.id}, {"count", count}, {"price", price}},
        [](const Reply& reply) { toastAwards(reply.awards()); });
  });
}
