#include "view/training/BatchTrainDialog.h"

#include <algorithm>

#include "command/RefusalCommand.h"
#include "manager/Game.h"
#include "rules/garage/Training.h"
#include "utils/AwardUtils.h"
#include "utils/NumberText.h"
#include "view/style/Type.h"
#include "widget/Amount.h"
#include "widget/Toast.h"

namespace {

constexpr Size kRefusal{224, 52};

}  // namespace

BatchTrainDialog::BatchTrainDialog(TankId tank)
    : BaseDialog("view/training/BatchTrainDialog"),
      tank_(tank),
      info_(find("accessInfoBg").add(createLayout("view/training/BatchTrainInfo").root)),
      refusal_(info_.make<Text>()) {
  const AwardLook look = lookOf({1, AwardType::Tank, int(tank)});
  info_.find<ImageView>("tankImage").setPicture(look.picture);
  info_.find<Text>("tankName").setText(look.name);
  refusal_.setName("refusal");
  refusal_.setStyle(type::small());
  refusal_.setAlign(Align::Center, Align::Center);
  refusal_.setBox(kRefusal);
  refusal_.setPosition({122, 36});
  for (int batch = 0; batch < int(cardBatches.size()); ++batch) {
    find<Widget>("btn_tick_" + std::to_string(batch + 1)).onClick([this, batch] { choose(batch); });
  }
  find<Button>("closeBtn").onClick([this] { close(); });
  find<Button>("choiceBtn").onClick([this] { chooseLargest(); });
  closeOutside();
  choose(largest());
  changed_ = user().onChange([this] { choose(std::min(batch_, largest())); });
}

void BatchTrainDialog::choose(int batch) {
  batch_ = batch;
  show();
}

void BatchTrainDialog::chooseLargest() {
  if (const auto no = whyNotUseCards(user().player(), tank_, cardBatches.front(), user().now()))
    return showRefusal(*no);
  if (batch_ + 1 == int(cardBatches.size()))
    return toast("一次最多使用" + std::to_string(cardBatches.back()) + "张，可以连续使用");
  if (batch_ == largest()) return toast("已选择现在能用的最大一档");
  choose(largest());
}

// Of the batches that the player holds and the tank can use.
int BatchTrainDialog::largest() const {
  int batch = int(cardBatches.size()) - 1;
  while (batch > 0 && whyNotUseCards(user().player(), tank_, cardBatches[batch], user().now())) {
    --batch;
  }
  return batch;
}

void BatchTrainDialog::show() {
  // It looks closed, yet tells why when it is pressed.
  find<Button>("choiceBtn").setBright(batch_ != largest());
  for (int batch = 0; batch < int(cardBatches.size()); ++batch) {
    find("card_tick_" + std::to_string(batch + 1)).setVisible(batch == batch_);
  }
  showWhole(find<Text>("cardNum"), user().amount(AwardType::TankExpCard), 300, "x ");

  OwnedTank tank = trainedTank(user().player(), tank_, user().now());
  const int before = tank.level;
  const int64_t exp = gainExp(user().player(), tank, cardBatches[batch_] * expPerCard);
  info_.find<Text>("levels").setText("LV." + std::to_string(before) + " → LV." +
                                     std::to_string(tank.level));
  info_.find<Text>("gain").setText("经验 +" + shortNumber(exp));
  // What can't be done promises nothing.
  const auto no = whyNotUseCards(user().player(), tank_, cardBatches[batch_], user().now());
  info_.find("levels").setVisible(!no);
  info_.find("gain").setVisible(!no);
  refusal_.setText(wordsOf(no));
  find<Button>("confirmBtn").setBright(no != tankFull && no != tooManyCards);
}

void BatchTrainDialog::train() {
  if (request_) return;
  request_ = requests().send(
      "training.use_cards", {{"tank", tank_}, {"cards", cardBatches[batch_]}},
      [](const Reply& reply) { toastPoints("战车经验", reply.get<int64_t>("exp")); });
}
