#include "view/monthCard/MainDialog.h"

#include "command/AwardCommand.h"
#include "manager/Game.h"
#include "model/RedDotModel.h"
#include "rules/Recharge.h"
#include "view/Entrance.h"
#include "view/common/AwardRow.h"
#include "view/common/Ground.h"
#include "view/common/RedDot.h"
#include "view/common/Rim.h"
#include "view/style/Type.h"
#include "view/template/Parts.h"
#include "widget/ViewStack.h"

namespace {

const Entrance entrance{ModuleType::MonthCard, [] { openView<MonthCardDialog>(); }};
const RedDotRule supplies{
    "month_card", [] { return awardWaits(tables(), user().player(), cardSupplies, user().now()); }};

}  // namespace

MonthCardDialog::MonthCardDialog()
    : BaseDialog(isStoreBuild() ? "view/monthCard/AppstoreMonthCard"
                                : "view/monthCard/MainDialog") {
  auto& closeArea = find<ImageView>("Close");
  closeArea.setTouchable(true);
  closeArea.onClick([this] { close(); });
  addRim(find("Image_1"));
  addGround(find("Image_1"), {7, 7, 920, 218});  // for what the cards bring each day
  useCloseControl();
  closeOutside();
  const auto showAll = [this] {
    for (const MonthCard& card : tables().of<MonthCard>()) showCard(card.id);
  };
  for (const MonthCard& card : tables().of<MonthCard>()) {
    const std::string number = std::to_string(card.id);
    showAwardRow(find("Node_" + number), card.award, 3);
    describe(card.id);
    find<Button>("Btn_buy" + number).onClick([this, id = card.id] { press(id); });
  }
  changed_ = user().onChange(showAll);
  showAll();
}

// The design leaves it to the picture behind, which can't know what each build sells.
void MonthCardDialog::describe(int card) {
  const Product& product = productOfCard(tables(), card);
  auto& face =
      find("Image_1").make<Sprite>("Resources/monthCard/card_" + std::to_string(card) + ".png");
  face.setPosition({244 + 450 * float(card - 1), 370});
  face.setZ(-1);
  const auto write = [&](const std::string& text, const TextStyle& style, Vec2 place) {
    auto& line = face.make<Text>();
    line.setStyle(type::onPicture(style, {20, 14, 8}));
    line.setText(text);
    line.setAnchor({0, 0.5f});
    line.setPosition(place);
  };
  write(card == 1 ? "荣誉月卡" : "战神月卡", type::title(ink::kGold), {196, 238});
  write("￥" + std::to_string(product.yuan), type::title(), {190, 174});
  write(std::to_string(product.days) + "天", type::title(), {318, 174});
  write("立即获得" + std::to_string(product.diamonds) + "钻石", type::text(), {196, 120});
  write("此后每日可领取：", type::text(ink::kGold), {28, 38});
}

void MonthCardDialog::showCard(int card) {
  const std::string number = std::to_string(card);
  const int left = daysLeft(user().player(), card, user().now());
  const auto no = whyNotClaim(tables(), user().player(), cardSupplies, card, user().now());
  find("Btn_buy" + number).setVisible(no != awardClaimed);
  find("hasGot" + number).setVisible(no == awardClaimed);
  setRedDot(find("Btn_buy" + number), !no);
  find<ImageView>("Buy" + number)
      .setPicture(left ? "Resources/common/txt/lingqu.png" : "Resources/common/txt/goumai2.png");
  const int claims = left - (no == awardClaimed);
  find<Text>("Info" + number)
      .setText(!left    ? "每日均可免费领取"
               : claims ? "每日均可免费领取\n还可领取" + std::to_string(claims) + "天"
                        : "每日均可免费领取\n今日是最后一次");
}

void MonthCardDialog::press(int card) {
  if (!daysLeft(user().player(), card, user().now())) {
    return service_.buy(productOfCard(tables(), card));
  }
  if (request_) return;
  request_ = claimAward(cardSupplies, card);
}
