#include "view/legion/club/BankView.h"

#include <algorithm>

#include "command/AwardCommand.h"
#include "command/RefusalCommand.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "model/LegionModel.h"
#include "model/RedDotModel.h"
#include "rules/data/Tables.h"
#include "utils/AwardUtils.h"
#include "utils/NumberText.h"
#include "view/Alert.h"
#include "widget/Toast.h"

namespace {

class Chests : public BaseItem {
 public:
  Chests() : BaseItem("view/legion/Chests") {}
};

std::string priceText(const LegionGift& gift) {
  const AwardEntry price = priceOf(user().player(), gift).front();
  return shortNumber(price.num) + lookOf(price).name;
}

}  // namespace

BankView::BankView()
    : FieldView("Resources/legion/title_bank.png", "Resources/legion/treasury.jpg"),
      chests_(find("figure").make<Chests>()),
      changed_(legionModel().onChange([this] { show(); })) {
  showFigure("", "今日金库");
  for (const LegionChest& chest : tables().of<LegionChest>()) {
    const std::string number = std::to_string(chest.id);
    chests_.find<Text>("points" + number).setText(std::to_string(chest.points));
    chests_.find<Widget>("chest" + number).onClick([this, id = chest.id] { open(id); });
  }
  const auto& gifts = tables().of<LegionGift>();
  find<Button>("foot/redBtn").setTitle(gifts.at(1).name);
  show();
}

void BankView::show() {
  const int points = legionModel().state().points;
  const int full = tables().of<LegionChest>().rows().back().points;
  showBar(float(std::min(100, points * 100 / full)),
          std::to_string(points) + "/" + std::to_string(full));
  const Membership& member = membership();
  const Time now = user().now();
  for (const LegionChest& chest : tables().of<LegionChest>()) {
    const auto no = whyNotOpenChest(user().player(), chest, points, now);
    auto& picture = chests_.find<ImageView>("chest" + std::to_string(chest.id));
    picture.setPicture(no == takenToday ? "Resources/legion/chest_open.png"
                                        : "Resources/legion/chest.png");
    picture.setDimmed(points < chest.points);
    setRedDot(picture, !no);
  }
  setRedDot(find("foot/redBtn"), isLit("legion_gift"));
  const int left = giftsADay - member.gifts.today(now);
  find<Button>("foot/redBtn").setEnabled(left > 0, wordsOf(noGiftsLeft));
  for (StandardButton* gift : {&supplies_, &gold_})
    gift->setEnabled(left > 0, wordsOf(noGiftsLeft));
  showState("我的捐献",
            {{"今日剩余", std::to_string(left) + "次", ink::kGreen},
             {"军团贡献", shortNumber(user().amount(AwardType::Contribution)), ink::kGold}});
  std::vector<Fact> gifts;
  for (const LegionGift& gift : tables().of<LegionGift>()) {
    gifts.push_back({gift.name, priceText(gift), ink::kQuiet});
    gifts.push_back({"捐献点+" + std::to_string(gift.points),
                     "贡献+" + std::to_string(gift.contribution), ink::kGreen});
  }
  showTop("捐献方式", gifts);
  hint(
      "捐献可得军团贡献，用来学习军团技能。\n"
      "全团捐献点达到箱上数字后，今日捐献过的成员都能开箱");
}

void BankView::give(int gift) {
  if (request_) return;
  const LegionGift& row = tables().of<LegionGift>().at(gift);
  const auto send = [this, gift] {
    request_ = legionModel().ask("legion.give", {{"gift", gift}}, [](const Reply& reply) {
      toastAwards(reply.awards());
      toast("多谢您为军团出力");
    });
  };
  if (row.price.front().type == AwardType::Diamond) {
    confirm("花费" + priceText(row) + "进行" + row.name + "？", send);
  } else {
    send();
  }
}

void BankView::open(int chest) {
  request_ = requests().send("legion.open_chest", {{"chest", chest}}, [this](const Reply& reply) {
    showAwards(reply.awards());
    show();
  });
}
