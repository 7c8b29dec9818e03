#include "view/mine/MineView.h"

#include <algorithm>
#include <utility>

#include "command/AwardCommand.h"
#include "engine/Button.h"
#include "manager/Game.h"
#include "model/ClockModel.h"
#include "model/RedDotModel.h"
#include "model/ReminderModel.h"
#include "rules/mine/RareMine.h"
#include "view/Entrance.h"
#include "view/common/Ground.h"
#include "view/common/HelpDialog.h"
#include "view/common/RedDot.h"
#include "view/common/followTime.h"
#include "view/mine/PlunderLogCell.h"
#include "view/mine/PlunderLogDialog.h"
#include "view/mine/PlunderView.h"
#include "view/mine/RareMineView.h"
#include "view/mine/UpgradeMineTip.h"
#include "view/scene/MainScene.h"
#include "view/style/Type.h"
#include "widget/Amount.h"
#include "widget/SceneTransition.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

constexpr int kHelp = 5;
constexpr float kUnitGap = 36;  // distance between the output and its unit

// Enters the mine, and one of its screens at once.
template <class View>
void enterFor() {
  changeScene([] {
    openView<MineView>();
    openView<View>();
  });
}

const Entrance entrances[] = {{ModuleType::Mine, [] { changeScene([] { openView<MineView>(); }); }},
                              {ModuleType::Plunder, enterFor<PlunderView>},
                              {ModuleType::RareMine, enterFor<RareMineView>}};

bool isFull() {
  const Player& player = user().player();
  return hasMine(tables(), player) &&
         mineStock(tables(), player, user().now()) >= mineCap(tables(), player);
}

// A full rare mine should be collected before another player takes it.
bool rareMineIsFull() {
  const Mine& mine = user().get<Mine>();
  return mine.rareMine && user().now() >= mine.rareSince + minutes(minutesToFull);
}

std::optional<Time> fullAt(const Player& player, Time now) {
  if (!hasMine(tables(), player)) return std::nullopt;
  const Time full = mineFullAt(tables(), player);
  return now < full ? std::optional(full) : std::nullopt;
}

std::optional<Time> rareFullAt(const Player& player, Time now) {
  const Mine& mine = player.get<Mine>();
  const Time full = mine.rareSince + minutes(minutesToFull);
  return mine.rareMine && now < full ? std::optional(full) : std::nullopt;
}

// Enemies may have taken it meanwhile, which the client doesn't know yet.
const Reminder fullMine{"mine", "矿区满仓", "矿区的银币该堆满了，快去收取吧", fullAt};
const Reminder fullRareMine{"rareMine", "稀有矿满额", "稀有矿该满额了，快去看看吧", rareFullAt};
const Wait rareMineHeld{[](const Player& player, Time now) {
  const Mine& mine = player.get<Mine>();
  return mine.rareMine && now >= mine.rareSince + longestHold;
}};

int64_t lastRaid() {
  int64_t last = 0;
  for (const RaidNews& raid : user().get<MineNews>().raids) last = std::max(last, raid.fight);
  return last;
}

const RedDotRule ordinary{"mv_mine", isFull};
const RedDotRule rare{"mv_mine", rareMineIsFull};

}  // namespace

MineView::MineView()
    : BaseView("view/mine/MineView"),
      lastRaid_(lastRaid()),
      following_(followTime([this] { show(); })) {
  letWindBlow();
  hangFromTop({"titleBg", "mineTitle", "helpBtn", "res", "exitBtn"});
  find<ImageView>("helpBtn").onClick([] { openHelp(kHelp); });
  find<ImageView>("upgradeProduct").onClick([] { openUpgradeMineTip(MineUpgrade::Productivity); });
  find<ImageView>("plunderBtn").onClick([] { openView<PlunderView>(); });
  find<ImageView>("grandBtn").onClick([] { openView<PlunderLogDialog>(); });
  find<Button>("harvestBtn").onClick([this] { harvest(); });
  find<Button>("rareMineBtn").onClick([] { openView<RareMineView>(); });
  find<Button>("exitBtn").onClick([this] { back(); });

  // Neither touch area shows anything by itself.
  const auto sign = [this](const char* picture, const char* name, Vec2 place) {
    auto& made = find("middle").make<Sprite>(picture);
    made.setName(name);
    made.setPosition(place);
  };
  sign("Resources/mine/sign_harvest.png", "harvestSign", {0, 196});
  sign("Resources/mine/sign_rare.png", "rareSign", {85, 408});  // its corner under the badge
  find("redDot").setZ(1);

  // White texts are lost on the snow.
  addGround(find("left"), {8, 408, 196, 32});
  addGround(find("right"), {-522, 532, 512, 92});
  show();
}

void MineView::back() {
  goHome();
}

void MineView::harvest() {
  request_ =
      requests().send("mine.harvest", {}, [](const Reply& reply) { toastAwards(reply.awards()); });
}

// Also while the player looks at other mines: all their screens lie over this one.
void MineView::tellOfRobbers() {
  if (!views().interruptible()) return;  // told after the battle
  const int64_t known = std::exchange(lastRaid_, lastRaid());
  for (const RaidNews& raid : user().get<MineNews>().raids) {
    if (raid.fight > known && !raid.isOwn && raid.succeeded) toast(textOf(raid));
  }
}

void MineView::show() {
  tellOfRobbers();
  const Player& player = user().player();
  const Mine& mine = user().get<Mine>();
  const MineLevel& level = tables().of<MineLevel>().at(mine.productivity);
  const int64_t stock = mineStock(tables(), player, user().now()), cap = mineCap(tables(), player);
  showWhole(find<Text>("silverTxt"), user().amount(AwardType::Silver), 94);
  showWhole(find<Text>("diamondTxt"), user().amount(AwardType::Diamond), 94);
  find<Sprite>("productLevel")
      .setPicture("Resources/mine/product_level_" + std::to_string(level.id) + ".png");
  find<Text>("productDes").setText("银币产量提升" + std::to_string(level.bonus) + "%");
  auto& output = find<Text>("curProductText");
  output.setText(std::to_string(mineOutput(tables(), player)));
  Node& unit = find("unit");
  unit.setPosition({output.position().x + output.size().width + kUnitGap, unit.position().y});
  find<LoadingBar>("progressBar").setPercent(float(stock * 100 / cap));
  type::onPicture(find<Text>("progressNum"));
  find<Text>("progressNum").setText(std::to_string(stock) + "/" + std::to_string(cap));
  find("harvestSign").setVisible(!whyNotHarvest(tables(), player, user().now()));
  setRedDot(find("harvestSign"), isFull());
  find("redDot").setVisible(rareMineIsFull());
}
