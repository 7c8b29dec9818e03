#include "view/common/BuyOrUseDialog.h"

#include "command/AwardCommand.h"
#include "command/RefusalCommand.h"
#include "manager/Game.h"
#include "rules/Holdings.h"
#include "rules/Items.h"
#include "view/Alert.h"
#include "view/common/AwardItem.h"
#include "widget/ViewStack.h"

namespace {

const WayOut moreEnergy{shortOf(AwardType::Energy),
                        [] { openView<BuyOrUseDialog>(user().amount(AwardType::Energy)); }};

int64_t cans() {
  return amountOf(user().player(), AwardType::Item, int(beefCan), user().now());
}

void showGain(const Reply& reply) {
  toastAwards(reply.awards());
}

}  // namespace

BuyOrUseDialog::BuyOrUseDialog(int64_t tooLittle)
    : BaseDialog("view/common/BuyOrUseDialog"),
      tooLittle_(tooLittle),
      changed_(user().onChange([this] { showState(); })) {
  // The design leaves room in its box for what there is to buy and to use.
  Node& panel = layout().find("panel");
  const auto show = [&](const AwardEntry& goods, const char* button) {
    panel.make<AwardItem>(goods).setPosition({panel.find(button).position().x, 155});
  };
  show({energyPerPurchase, AwardType::Energy, 0}, "buyBtn");
  show({1, AwardType::Item, int(beefCan)}, "useBtn");

  panel.find<Button>("buyBtn").onClick([this] { askToBuy(); });
  panel.find<Button>("useBtn").onClick([this] {
    request_ = requests().send("item.use", {{"item", beefCan}, {"count", 1}}, showGain);
  });
  useFrame(6, "Resources/common/title/goumai.png");
  useMaterial(Material::Wood);
  closeOutside();
  showState();
}

void BuyOrUseDialog::showState() {
  const int64_t energy = user().amount(AwardType::Energy);
  const bool isShort = energy <= tooLittle_ || energy < energyCap(user().commander().level);
  layout().find<Text>("topTxt").setText(isShort ? "体力不足，使用牛肉罐头可恢复体力！"
                                                : "体力已满，使用牛肉罐头可继续增加体力！");
  layout().find<Text>("costNum").setText(
      std::to_string(energyPrice(user().commander(), user().now())));
  layout().find<Text>("remainNum").setText(std::to_string(cans()));
  layout().find<Button>("useBtn").setEnabled(cans() > 0, "没有牛肉罐头");
  const bool forSale = whyNotBuyEnergy(user().player(), user().now()) != energySoldOut;
  layout().find<Button>("buyBtn").setEnabled(forSale, wordsOf(energySoldOut));
}

void BuyOrUseDialog::askToBuy() {
  LayoutResult question = createLayout("view/alert/TestAlertNode");
  const auto price = std::to_string(energyPrice(user().commander(), user().now()));
  question.root->find<Text>("text1").setText("确定要花费" + price + "钻购买体力吗？");
  question.root->find<Text>("Text_5").setText(std::to_string(user().amount(AwardType::Energy)));
  auto content = std::make_unique<Node>("question");
  content->add(std::move(question.root)).setPosition({0, 45});  // it hangs below its origin
  openView<Alert>(
      Alert::Question{.text = {},
                      .yes = [this] { request_ = requests().send("energy.buy", {}, showGain); },
                      .content = std::move(content),
                      .contentSize = {262, 91}});
}
