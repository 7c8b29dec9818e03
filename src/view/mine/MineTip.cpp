#include "view/mine/MineTip.h"

#include "command/AwardCommand.h"
#include "command/RefusalCommand.h"
#include "engine/Button.h"
#include "manager/Game.h"
#include "utils/NumberText.h"
#include "view/Alert.h"
#include "view/battle/showFight.h"
#include "view/common/RedDot.h"
#include "view/common/followTime.h"
#include "view/examine/ExamineDialog.h"
#include "view/mine/MineEventDialog.h"
#include "view/mine/RareMineCell.h"
#include "view/style/Type.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

constexpr Size kFrame{490, 380};  // around the rows and the picture beside them
constexpr Vec2 kPrice{150, 102};  // between the notes and the button

void showEvent(const Reply& reply, bool asHolder) {
  const int event = reply.get<int>("event");
  if (event) openView<MineEventDialog>(event, reply.get<AwardList>("eventGain"), asHolder);
}

}  // namespace

MineTip::MineTip(RareMineState mine) : BaseDialog("view/mine/MineTip"), mine_(std::move(mine)) {
  type::onPanel(layout());
  find<ImageView>("bg2").setSize(kFrame);
  find<Sprite>("icon").setPicture(pictureOfRareMine(mine_.mine));
  find("icon").setScale(0.4f);
  for (const char* coin : {"ZJM_2_1_0", "ZJM_2_1"}) find(coin).setScale(0.36f);  // between texts
  find("occupation").setVisible(!mine_.isFree());
  find("free").setVisible(mine_.isFree());
  const std::string output = std::to_string(rareOutput(tables(), mine_.mine)) + "/分钟";
  find<Text>("product_1").setText(output);
  find<Text>("product_2").setText(output);
  find<Text>("maxProduct").setText(std::to_string(rareCap(tables(), mine_.mine)));
  if (!mine_.isFree()) showHolder();
  if (mine_.player == user().commander().id) {
    find<Button>("action").setTitle("收取");
    find<Button>("action").onClick([this] {
      if (isFull()) return collect();
      confirm("还没有满额。现在收取" + std::to_string(earned()) + "银币，并结束占领吗？",
              [this] { collect(); });
    });
  } else {
    offerMine();
  }
  showYield();
  following_ = followTime(
      [this] {
        const bool isOwn = mine_.player == user().commander().id;
        if (isOwn && user().get<Mine>().rareMine != mine_.mine) return leaveLost();
        showYield();
      },
      [this] { showYield(); });
  useFrame(5);
  closeOutside();
}

void MineTip::showHolder() {
  auto& owner = find<Text>("owner");
  owner.setMaxWidth(200);
  owner.setText(mine_.name);
  auto& line = find<ImageView>("underline");
  line.setSize({owner.size().width, line.size().height});
  if (mine_.player != PlayerId{}) {
    find<ImageView>("btn").onClick([player = mine_.player] { examine(player); });
  }
  line.setVisible(mine_.player != PlayerId{});
  find<Text>("level").setText("LV." + std::to_string(mine_.level));
  find<Text>("fight").setText(shortNumber(mine_.power));
  if (!mine_.legion.empty()) find<Text>("legion_name").setText(mine_.legion);
}

void MineTip::offerMine() {
  auto& price = find("bg").make<Text>("", 18);
  price.setName("price");
  price.setTextColor(ink::kGold);
  price.setPosition(kPrice);
  find<Button>("action").onClick([this] { occupy(); });
}

int64_t MineTip::earned() const {
  return mine_.isFree() ? 0 : rareEarnings(tables(), mine_.mine, mine_.since, user().now());
}

bool MineTip::isFull() const {
  return earned() >= rareCap(tables(), mine_.mine);
}

void MineTip::showYield() {
  find("full_icon").setVisible(isFull());
  find<Text>("totalProduct").setText(std::to_string(earned()));
  if (mine_.player != user().commander().id) {
    const int left = rareMinesPerDay - user().get<Mine>().rareTaken.today(user().now());
    find<Text>("price").setText(std::to_string(minutesToFull) + "分钟满额。占领消耗" +
                                std::to_string(attackEnergy) + "体力，今日还可占领" +
                                std::to_string(left) + "处");
    // A tap still asks the server: the own mine may be lost, which the client doesn't know yet.
    const auto no = whyNotOccupy(user().player(), user().now());
    find<Button>("action").setBright(!no || no == shortOf(AwardType::Energy));
    return;
  }
  const Time left = mine_.since + minutes(minutesToFull) - user().now();
  find<Text>("Text_12").setText(isFull() ? "已经满额，收取后占领结束"
                                         : timeLeftText(left) + "后满额，提前收取也会结束占领");
  setRedDot(find<Button>("action"), isFull());
}

void MineTip::occupy() {
  request_ = requests().send(
      "rare_mine.occupy",
      {{"mine", mine_.mine},
       {"player", mine_.player},
       {"owner", mine_.owner},
       {"since", mine_.since},
       {"power", mine_.power}},
      [this](const Reply& reply) {
        close();
        if (!reply.has("fight")) return toast("占领成功，请记得回来收取");
        showFight(reply, {.leave = [reply] { showEvent(reply, false); }});
      },
      [this](Refusal why) {
        // The area behind it is loaded anew.
        if (why == holderChanged || why == nothingToPlunder || why == enemyStronger) close();
      });
}

// Another player has taken it, or its time is over: a question about its yield is idle too.
void MineTip::leaveLost() {
  following_.end();
  views().closeAbove(*this);
  close();
  toast(wordsOf(notYourRareMine));
}

void MineTip::collect() {
  following_.end();  // what changes from now on is the player's own doing
  // A refusal means that another player holds it by now.
  request_ = requests().send(
      "rare_mine.collect", {{"mine", mine_.mine}},
      [this](const Reply& reply) {
        close();
        toastAwards(reply.awards());
        showEvent(reply, true);
      },
      [this](Refusal) { close(); });
}
