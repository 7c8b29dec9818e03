#include "view/main/MainView.h"

#include <algorithm>
#include <span>

#include "engine/Display.h"
#include "engine/Exit.h"
#include "engine/Pictures.h"
#include "engine/Sprite.h"
#include "engine/Ticker.h"
#include "manager/Game.h"
#include "model/GuideModel.h"
#include "model/LegionModel.h"
#include "model/MessageModel.h"
#include "rules/Unlocks.h"
#include "rules/campaign/Guide.h"
#include "utils/HeadPicture.h"
#include "view/Alert.h"
#include "view/Entrance.h"
#include "view/common/BuyOrUseDialog.h"
#include "view/common/RedDot.h"
#include "view/common/TouchArea.h"
#include "view/common/followTime.h"
#include "view/main/MessageDialog.h"
#include "view/scene/MainScene.h"
#include "view/style/Type.h"
#include "widget/Amount.h"
#include "widget/ViewStack.h"

namespace {

constexpr float kChatTop = 253;
constexpr float kWidestStage = 1280, kStageHeight = 720, kBarWidth = 200, kRightEntries = 149;
constexpr float kNotch = 90;                // how far a phone's camera reaches into a long screen
constexpr Rect kHint{-276, -145, 240, 44};  // at its widest, below the way to grow stronger
constexpr float kHintMargin = 20;
constexpr float kNewsBelow = 90;  // the screen's top

struct Entry {
  const char* node;
  ModuleType module;
  const char* redDot = nullptr;
  const char* icon = nullptr;  // the part that bears the red dot, if not all of it
};

// A sign makes room for those of earlier ones: the mine's has the least.
constexpr Entry kBuildings[] = {
    {"commandCenterBtn", ModuleType::Supply, "mv_supply"},
    {"mineBtn", ModuleType::Mine, "mv_mine"},
    {"extractionCardBtn", ModuleType::Recruitment, "mv_ext_card"},
    {"technologyBtn", ModuleType::Technology, "mv_tech"},
    {"tankFactoryBtn", ModuleType::Shop, "mv_ta_factory"},
    {"trainingBtn", ModuleType::Training, "mv_train"},
};

// Of entries that one feature opens, the first gets the ring.
constexpr Entry kEntries[] = {
    {"settingBtn", ModuleType::Settings},
    {"chargeBtn", ModuleType::Recharge},
    {"vipBtn", ModuleType::Vip, "vip"},
    {"activityBtn1", ModuleType::BattleRoom, "mv_bat_room"},
    {"activityBtn2", ModuleType::Events, "mv_op_activi", "huodong_img"},
    {"cross_service_btn", ModuleType::CrossServer, "mv_cross_service"},
    {"Btn_Rank", ModuleType::MilitaryRank, "mv_rank"},
    {"Btn_Achievement", ModuleType::Achievement, "mv_achievement"},
    {"Btn_Resolve", ModuleType::Decomposition},
    {"passengerBtn", ModuleType::Crew, "mv_passenger"},
    {"legionBtn", ModuleType::Legion, "mv_legion"},
    {"Btn_LegionWar", ModuleType::LegionWar, "legion_war"},
    {"soulBtn", ModuleType::WarSoul, "mv_soul"},
    {"alloyBtn", ModuleType::Alloy, "mv_alloy"},
    {"equipBtn", ModuleType::Equip, "mv_equip"},
    {"storageBtn", ModuleType::Depot, "mv_storage"},
    {"embattleBtn", ModuleType::Formation, "mv_embattle"},
    {"garageBtn", ModuleType::Garage, "mv_garage"},
    {"campaignBtn", ModuleType::Campaign, "mv_campaign"},
    {"taskBtn", ModuleType::Tasks, "mv_task"},
    {"supplyBtn", ModuleType::Supply},
    {"arenaBtn", ModuleType::Arena},
    {"mailBtn", ModuleType::Mail, "mv_mail"},
    {"openBtn", ModuleType::FeaturesToCome},
    {"strongBtn", ModuleType::Stronger},
};

// Its name stands on a sign, at whose corner its red dot hangs. The sign is touched for it, since
// it may hang beside it.
void putSign(Widget& building, const Entry& entry) {
  const Vec2 dot = building.find("redDot").position();
  auto& sign = building.make<ImageView>();
  sign.setName("sign");
  sign.setPicture("Resources/main_city/sign/" + std::string(entry.node) + ".png");
  sign.setSize(sign.picture()->size);
  sign.onTouch([&building](const Touch& touch) { building.touch(touch); });
  sign.setPosition({dot.x + 6 - sign.size().width / 2, dot.y - 14});
}

// An entry is a picture without a pressed look: it yields under the finger instead.
void yieldToTouch(Widget& entry) {
  entry.onTouch([&entry, size = entry.scale()](const Touch& touch) {
    const bool held = touch.inside && touch.phase != Touch::Phase::Ended &&
                      touch.phase != Touch::Phase::Cancelled;
    entry.setScale(held ? size * 0.92f : size);
  });
}

constexpr std::pair<const char*, NoticeKind> kNotices[] = {
    {"Message1", NoticeKind::Fight},   {"Message2", NoticeKind::Legion},
    {"Message3", NoticeKind::Plunder}, {"Message4", NoticeKind::Mine},
    {"Message5", NoticeKind::News},
};

const Home home{[] { openView<MainView>(); }};

}  // namespace

MainView::MainView()
    : BaseView("view/main/MainView"),
      city_(find<ScrollView>("cityScrollView")),
      news_(layout().make<BroadcastView>()),
      chat_(layout().make<ChatWidget>()),
      events_(layout().make<ActivitiesIcons>()),
      following_(followTime([this] { showState(); })) {
  openEntries();
  townMoves_ = find<ScrollView>("cityScrollView").onScroll([this] { keepSignsInSight(); });
  find("TopBg").setVisible(false);
  Node& silver = find("silverTxt");  // beside the coins, which are wide
  silver.setPosition(silver.position() + Vec2{11, 0});
  // The sign of the legion war hangs in a window as its neighbours do.
  auto& window = find("Btn_LegionWar").make<Sprite>("Resources/main_city/legion_sign/window.png");
  window.setPosition({48, 40});
  window.setZ(-1);
  addTouchArea(find<Widget>("Btn_LegionWar"), {-16, -4, 128, 88});
  makeHint();
  // A long task glides in its window, not behind the picture beside it.
  Node &task = find("taskTips"), &room = find("task_1");
  const float start = task.position().x;
  room.setPosition(room.position() + Vec2{start, 0});
  room.setSize({room.size().width - start, room.size().height});
  task.setPosition({0, task.position().y});
  nextLevel_ = &find("openBtn").make<Text>();
  nextLevel_->setName("open_level");
  nextLevel_->setStyle({.size = 18, .color = {255, 205, 96}, .outline = TextOutline{{0, 0, 0}, 1}});
  nextLevel_->setPosition({76, 14});     // on the plate, beside the pips
  find("Sprite_115").setVisible(false);  // a word that reads as if it were open
  for (const auto& [node, kind] : kNotices) {
    auto& icon = find<Widget>(node);
    icon.onClick([kind = kind] { openView<MessageDialog>(kind); });
    yieldToTouch(icon);
  }
  showState();
}

void MainView::back() {
  confirm("确定要退出游戏吗？", exitGame);
}

// The town and the entries around it use the whole screen, not just the stage.
void MainView::fit() {
  BaseView::fit();
  const Rect screen = Display::get().screen();
  const float margin = std::clamp((screen.width - kWidestStage) / 2, 0.f, kNotch);
  Node& root = layout();
  root.setPosition({screen.x + margin, screen.y});
  root.setSize({screen.width - 2 * margin, screen.height});
  root.layOut();
  city_.fit({-margin, 0, screen.width, screen.height});
  chat_.setPosition({0, kChatTop});
  events_.setPosition({root.size().width, root.size().height});
  // It folds away with the entries below, but hangs among those that come from above.
  find("Btn_LegionWar").setPosition(legionWarAt_ + Vec2{0, root.size().height - kStageHeight});
  keepSignsInSight();
  // Like the column above them the notices stay at the left edge.
  Node& notices = find("Messages");
  notices.setPosition(notices.rules()->position);
  // Below the resources, between the commander and the entries at the right.
  constexpr float left = 392, right = 190;
  const float room = root.size().width - left - right;
  news_.setScale(std::min(1.f, room / BroadcastView::width));
  news_.setPosition({left + room / 2, screen.height - kNewsBelow});
}

// What lies below the entries, or beyond the edge of a narrow screen, has its sign beside them.
void MainView::keepSignsInSight() {
  constexpr float kFar = 5000;  // beyond any town
  const auto [width, height] = layout().size();
  // On low screens no sign fits between the current task and the hint above it.
  constexpr float task = 425;
  const float hint = height > 800 ? height - 236 : task;
  std::vector<Rect> covered = {
      {-kFar, kChatTop - ChatWidget::size.height, kFar + ChatWidget::size.width,
       ChatWidget::size.height},
      {-kFar, hint, kFar + 380, kFar},                    // the commander and the hint
      {width - 400, -kFar, kFar, kFar + 215},             // the entries that fold away
      {-kFar, height - kNewsBelow - 20, 2 * kFar, kFar},  // resources and news
      {-kFar, -kFar, 2 * kFar, kFar + 108},               // the lowest row
      {-kFar, -kFar, kFar + 205, 2 * kFar},               // tasks, supply and arena
      {-kFar, task, kFar + 320, 60},                      // the current task
      {width - kRightEntries, -kFar, kFar, 2 * kFar},
      {width - 185, height - 190, kFar, kFar},  // the war room and the events, which are wider
  };
  const Transform toLayout = layout().toScreen().inverse();
  for (const auto& [building, place] : signs_) {
    Node& sign = building->find("sign");
    Node& redDot = building->find("redDot");
    const Vec2 toDot = redDot.position() - sign.position();
    const Transform inTown = toLayout * building->toScreen();
    const Size half{sign.size().width / 2 + 8, sign.size().height / 2 + 8};  // with its red dot
    Vec2 middle = inTown(place);
    for (const Rect& area : covered) {
      const float left = area.x - half.width - middle.x, down = area.y - half.height - middle.y;
      const float right = left + area.width + 2 * half.width;
      const float up = down + area.height + 2 * half.height;
      if (left >= 0 || right <= 0 || down >= 0 || up <= 0) continue;
      Vec2 way{kFar, 0};
      for (const Vec2 other : {Vec2{left, 0}, {right, 0}, {0, down}, {0, up}})
        if (other.length() < way.length()) way = other;
      middle = middle + way;
    }
    covered.push_back({middle.x - half.width, middle.y - half.height, 2 * half.width,
                       2 * half.height});  // by this sign, for the next ones
    sign.setPosition(inTown.inverse()(middle));
    redDot.setPosition(sign.position() + toDot);
  }
}

void MainView::resumed() {
  // The guide has moved the town to what it pointed at.
  if (isGuided_) city_.showNames();
  isGuided_ = user().get<Guide>().isRunning();
  showState();
}

void MainView::setTop(bool top) {
  news_.setInSight(top);
  if (missed_) showState();  // it may be in sight again below a dialog
  if (top) readOutTask();
}

void MainView::openEntries() {
  const auto bind = [this](const Entry& entry) -> Widget& {
    auto& node = find<Widget>(entry.node);
    node.onClick([module = entry.module] { openModule(module); });
    if (entry.redDot) addRedDot(entry.icon ? node.find(entry.icon) : node, entry.redDot);
    return node;
  };
  for (const Entry& entry : kBuildings) {
    Widget& building = bind(entry);
    putSign(building, entry);
    signs_.push_back({&building, building.find("sign").position()});
  }
  for (const Entry& entry : kEntries) yieldToTouch(bind(entry));
  auto& energy = find<Widget>("addEnergyBtn");
  energy.onClick([] { openView<BuyOrUseDialog>(); });
  yieldToTouch(energy);
  // A bar leads where its picture does, up to where it fades out over the town.
  const auto bar = [this](const char* name, std::function<void()> open) {
    Node& node = find(name);
    auto& area = node.make<Panel>();
    area.setSize({kBarWidth, node.size().height});
    area.setZ(-1);
    area.onClick(std::move(open));
  };
  bar("task", [] { openModule(ModuleType::Tasks); });
  bar("supply", [] { openModule(ModuleType::Supply); });
  bar("arena", [] { openModule(ModuleType::Arena); });
  find<Widget>("HidePic").onClick([this] { fold(); });
  yieldToTouch(find<Widget>("HidePic"));
}

// The one thing worth doing now, on a button as wide as its words.
void MainView::makeHint() {
  hint_ = &find("topModules").make<ImageView>();
  hint_->setName("hint");
  hint_->setPicture("Resources/common/button/btn_3.png");
  hint_->setSlice(Rect{15, 11, 122, 44});
  hint_->setAnchor({0, 0.5f});
  hint_->setPosition({kHint.x, kHint.y + kHint.height / 2});
  // What it says, also if something else has come up since.
  hint_->onClick([this] {
    const auto go = next_.go;
    if (go) go();
  });
  yieldToTouch(*hint_);
  auto& words = hint_->make<Text>();
  words.setName("words");
  words.setStyle(type::name(ink::kCream));
  words.setAnchor({0, 0.5f});
  words.setMaxWidth(kHint.width - 2 * kHintMargin);
  words.setPosition({kHintMargin, kHint.height / 2});
}

void MainView::showHint() {
  auto& words = hint_->find<Text>("words");
  next_ = nextThing();
  words.setText(next_.text);
  hint_->setSize({words.size().width + 2 * kHintMargin, kHint.height});
}

void MainView::showState() {
  missed_ = !visible();
  if (missed_) return;  // changes are counted up when the player is back
  showCommander();
  showAmount(find<Text>("energyTxt"), user().amount(AwardType::Energy));
  showAmount(find<Text>("silverTxt"), user().amount(AwardType::Silver));
  showAmount(find<Text>("diamondTxt"), user().amount(AwardType::Diamond));
  showHint();
  showTask();
  find<Text>("supplyTips").setText(statusOf(ModuleType::Supply));
  find<Text>("arenaTips").setText(statusOf(ModuleType::Arena));
  showNextFeature();
  showEntries();
  showNotices();
  events_.show();
  legionModel().learn();
}

void MainView::showTask() {
  auto& task = find<Text>("taskTips");
  const std::string words = statusOf(ModuleType::Tasks);
  if (words == task.text()) return;
  task.setText(words);
  readOutTask();
}

// Its window cuts a long one: that glides to its end and back.
void MainView::readOutTask() {
  auto& task = find<Text>("taskTips");
  const float hidden = task.size().width - find("task_1").size().width, y = task.position().y;
  task.setPosition({0, y});
  gliding_ = {};
  if (hidden <= 0) return;
  constexpr float kRest = 2, kSpeed = 60;
  // Not an animation, which a script would wait for.
  gliding_ = ticker().everyFrame([=, this, &task, time = 0.f](float seconds) mutable {
    time += seconds;
    const float there = kRest + hidden / kSpeed;
    const float back = part(time, there + kRest, 0.5f);
    task.setPosition({hidden * (back - part(time, kRest, there - kRest)), y});
    if (back == 1) gliding_.end();
  });
}

// Those that wait stand side by side.
void MainView::showNotices() {
  float x = 100;
  for (const auto& [node, kind] : kNotices) {
    Node& icon = find(node);
    icon.setVisible(!noticesOf(kind).empty());
    icon.setPosition({x, icon.position().y});
    if (icon.visible()) x += 100;
  }
}

// A newcomer sees what has been pointed at, and then one thing more after the other.
void MainView::showEntries() {
  const bool guided = user().get<Guide>().step == Guide::finished;
  for (const Entry& building : kBuildings) {
    const bool isShown = townShows(building.module);
    find(building.node).find("sign").setVisible(isShown);
    find(building.node).find("redDot").setOpacity(isShown ? 255 : 0);
  }
  for (const Entry& entry : kEntries) {
    if (entry.module != ModuleType::FeaturesToCome)
      find(entry.node).setVisible(townShows(entry.module));
  }
  hint_->setVisible(guided);
  find("task").setVisible(townShows(ModuleType::Tasks));
  find("supply").setVisible(townShows(ModuleType::Supply));
  find("arena").setVisible(townShows(ModuleType::Arena));
  const auto pack = [this](std::initializer_list<const char*> row, float right, float step) {
    for (const char* name : row) {
      Node& entry = find(name);
      if (!entry.visible()) continue;
      entry.setPosition({right, entry.position().y});
      right -= step;
    }
  };
  pack({"campaignBtn", "garageBtn", "embattleBtn", "storageBtn", "equipBtn", "alloyBtn", "soulBtn",
        "legionBtn", "passengerBtn"},
       933.5f, 97.7f);
  pack({"Btn_Resolve", "Btn_Achievement", "Btn_Rank"}, -77.7f, 98);
  find("HideBg").setVisible(townShows(ModuleType::Decomposition));
  find("addEnergyBtn").setVisible(guided);
  news_.setOpacity(guided ? 255 : 0);
  chat_.setVisible(townShows(ModuleType::Chat));
}

Node* MainView::entryOf(ModuleType module) {
  // These are found among the events.
  if (module == ModuleType::LoginGift || module == ModuleType::GunnerTraining ||
      module == ModuleType::SignIn)
    module = ModuleType::Events;
  if (module == ModuleType::Advance) module = ModuleType::Garage;
  for (const Entry& entry : kEntries) {
    if (entry.module == module && find(entry.node).shown()) return &find(entry.node);
  }
  for (const Entry& building : kBuildings) {
    if (building.module == module) return &find(building.node).find("sign");
  }
  return nullptr;
}

Node* MainView::entryOf(const Unlock& feature) {
  for (const auto& list : {std::span<const Entry>(kEntries), std::span<const Entry>(kBuildings)}) {
    for (const Entry& entry : list) {
      if (unlockOf(tables(), entry.module) == &feature) return entryOf(entry.module);
    }
  }
  return entryOf(ModuleType::BattleRoom);
}

void MainView::showCommander() {
  const Commander& commander = user().commander();
  find<Sprite>("headImg").setPicture(headPicture(commander.head));
  find<ImageView>("vipBtn").setPicture("Resources/main_city/vip/v" + std::to_string(commander.vip) +
                                       ".png");
  find<Text>("nameTxt").setText(commander.name);
  find<Text>("lvTxt").setText("Lv." + std::to_string(commander.level));
  const int64_t percent = commander.exp * 100 / tables().of<LevelRow>().at(commander.level).exp;
  find<LoadingBar>("userExpBar").setPercent(float(percent));
  find<Text>("userExpPercent").setText(std::to_string(percent) + "%");
}

void MainView::showNextFeature() {
  const int level = user().commander().level;
  const auto coming = unlocksToCome(tables(), level);
  find("openBtn").setVisible(!coming.empty() && townShows(ModuleType::FeaturesToCome));
  if (coming.empty()) return;
  const Unlock& next = *coming.front();
  find<Text>("open_name").setText(next.name);
  const int stage = next.approach(level);
  const char* const pips[] = {"level1", "level2", "level3"};
  for (int pip = 0; pip < 3; ++pip) {
    find(pips[pip]).setDimmed(pip >= stage);
  }
  nextLevel_->setText(std::to_string(next.level) + "级");
  find("openBtn1").setOpacity(stage == 2 ? 160 : 0);  // the next level opens it
}

void MainView::fold() {
  folded_ = !folded_;
  find<ImageView>("HidePic").setPicture(folded_ ? "Resources/main_city/zhankai.png"
                                                : "Resources/main_city/shouna.png");
  Node& row = find("Right");
  const float from = row.opacity();
  const float to = folded_ ? 0 : 255;
  row.setVisible(true);
  folding_ = ticker().animate(
      0.2f, [&row, from, to](float t) { row.setOpacity(uint8_t(from + (to - from) * t)); },
      [this, &row] { row.setVisible(!folded_); });
}
