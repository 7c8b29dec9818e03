#include "view/mine/MineTip.h"

#include "command/AwardCommand.h"
#include "engine/Button.h"
#include "manager/Game.h"
#include "utils/NumberText.h"
#include "view/battle/showFight.h"
#include "view/examine/ExamineDialog.h"
#include "view/mine/MineEventDialog.h"
#include "view/mine/RareMineCell.h"
#include "view/style/Type.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

constexpr Size kFrame{490, 380};  // around the rows and the picture beside them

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
  const int64_t earned =
      mine_.isFree() ? 0 : rareEarnings(tables(), mine_.mine, mine_.since, user().now());
  find("full_icon").setVisible(earned >= rareCap(tables(), mine_.mine));
  find<Text>("totalProduct").setText(std::to_string(earned));
  find<Text>("maxProduct").setText(std::to_string(rareCap(tables(), mine_.mine)));
  if (!mine_.isFree()) showHolder();

  const bool isOwn = mine_.player == user().commander().id;
  auto& action = find<Button>("action");
  action.setTitle(isOwn ? "收取" : "占领");
  action.onClick([this, isOwn] { isOwn ? collect() : occupy(); });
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

void MineTip::occupy() {
  request_ = requests().send(
      "rare_mine.occupy", {{"mine", mine_.mine}, {"player", mine_.player}, {"owner", mine_.owner}},
      [this](const Reply& reply) {
        close();
        if (!reply.has("fight")) return toast("占领成功，请记得回来收取");
        showFight(reply, {.leave = [reply] { showEvent(reply, false); }});
      },
      [this](Refusal why) {
        if (why == holderChanged) close();  // the area behind it is loaded anew
      });
}

void MineTip::collect() {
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
