#include "manager/GuideManager.h"

#include <algorithm>

#include "command/AwardCommand.h"
#include "engine/ScrollView.h"
#include "engine/Ticker.h"
#include "manager/Game.h"
#include "model/RedDotModel.h"
#include "rules/campaign/Campaign.h"
#include "rules/garage/Equipment.h"
#include "rules/shop/Recruitment.h"
#include "view/Entrance.h"
#include "view/campaign/ChapterView.h"
#include "view/campaign/SceneView.h"
#include "view/garage/GarageView.h"
#include "view/guide/noviceGuide/FinishGuideDialog.h"
#include "view/scene/BattleScene.h"
#include "view/scene/MainScene.h"
#include "widget/ViewStack.h"

namespace {

constexpr std::string_view kWornSlot = "wornSlot";  // has a piece to be strengthened
constexpr std::string_view kFreeMove = "SG_55";     // prompted once the player has tried something
constexpr std::string_view kTanks = "tankList";     // one of them is to be chosen

// Stages that a step is about.
struct Goal {
  int step;
  CheckpointId won;
};
constexpr Goal kGoals[] = {{4, CheckpointId{1}},
                           {7, CheckpointId{2}},
                           {8, CheckpointId{3}},
                           {13, CheckpointId{4}},
                           {15, CheckpointId{5}}};

struct Story {
  std::string_view next;  // the line after it
  FightRecord (*fight)(const Tables&, const Player&);
};
constexpr Story kStories[] = {{"SG_6", nightAttack}, {"SG_41", fogBattle}};

constexpr float kPatience = 3;  // seconds until a place that can't be reached is passed over
constexpr float kPatienceForDialog = 0.8f;
constexpr float kTimeToMove = 15;
constexpr float kSettled = 0.25f;  // a screen has opened
constexpr std::string_view kFight = "fightBtn", kPrepare = "prepareBtn";
constexpr std::string_view kBattle = "BattleView", kResult = "BattleResultView1";

Node* targetOf(const GuideLine& line, BaseView& screen) {
  if (line.node == kWornSlot) return &dynamic_cast<GarageView&>(screen).wornSlot();
  return line.node.empty() ? nullptr : screen.lookFor(line.node);
}

bool hasWon(CheckpointId checkpoint) {
  return isCleared(user().get<CampaignProgress>(), checkpoint);
}

// Without the energy for the step's fight the town is free until it has come back.
bool isTired(int step) {
  return std::any_of(std::begin(kGoals), std::end(kGoals), [&](const Goal& goal) {
    return goal.step == step &&
           user().amount(AwardType::Energy) < energyOfFight(tables().of<Checkpoint>().at(goal.won));
  });
}

bool wearsGun() {
  const auto& pieces = user().get<Armoury>().pieces;
  return std::any_of(pieces.begin(), pieces.end(),
                     [](const auto& piece) { return piece.second.tank != TankId{}; });
}

// What a step that begins anew passes over.
bool isDone(const GuideLine& line) {
  const Player& player = user().player();
  switch (line.step) {
    case 4:
      return line.key != "SG_21" && hasWon(CheckpointId{1});
    case 5:
      return wearsGun();
    case 7:
      return hasWon(CheckpointId{2});
    case 8:
      return hasWon(CheckpointId{3});
    case 10:
      return whyNotDraw(player, RecruitCard::FiringLine, Draw::Free, user().now()).has_value();
    case 12:
      return user().amount(AwardType::TankExpCard) == 0;
    case 13:
      return hasWon(CheckpointId{4});
    case 15:
      return hasWon(CheckpointId{5});
    case 17:
      return line.id <= 130 &&
             whyNotClaim(tables(), player, sceneAwards, 1, user().now()) == awardClaimed;
    default:
      return false;
  }
}

// These the player closes, in their own time.
bool isLeftToPlayer(const BaseView& screen) {
  constexpr std::string_view names[] = {
      "AwardGetDialog",    "RoleUpgradeDialog", "BattleResultView1", "BaseAlert",  "BaseAlert2",
      "FinishGuideDialog", "TankTip",           "EquipTip",          "GeneralTip", "PassengerTip"};
  return std::find(std::begin(names), std::end(names), screen.name()) != std::end(names);
}

// The screens to which the guide can lead, and the features that open them from the town.
constexpr std::pair<std::string_view, ModuleType> kWays[] = {
    {"MainView", ModuleType::None},
    {"ChapterView", ModuleType::Campaign},
    {"SceneView", ModuleType::Campaign},
    {"GarageView", ModuleType::Garage},
    {"EmbattleDialog", ModuleType::Formation},
    {"TrainingView", ModuleType::Training},
    {"ExtractionCardView", ModuleType::Recruitment}};

bool canOpen(std::string_view screen) {
  return std::ranges::count(kWays, screen, [](const auto& way) { return way.first; }) > 0;
}

void openScreen(std::string_view screen) {
  for (const auto& [name, module] : kWays) {
    if (name == screen && module != ModuleType::None) openModule(module);
  }
  if (screen == "SceneView") openView<SceneView>(SceneId{1});
}

}  // namespace

GuideManager::GuideManager()
    : changed_(user().onChange([this] {
        if (!isShown_ || user().get<Guide>().step != step_) goLater(0);
      })),
      topChanged_(views().onTopChange([this] {
        layer_.clear();
        isShown_ = false;
        goLater(kSettled);
      })),
      // While a prompt shows, only its target can be tapped.
      pressed_(touches().tapped.listen([this](const Widget& widget) {
        if (!isShown_ || isFreeMove() || hasLost_ || widget.standsIn(views().notices())) return;
        if (lines_[next_]->node == kTanks && !widget.hasClick()) return;  // between two
        if (lines_[next_]->screen == kResult) return;  // may be shared or watched again first
        layer_.cover();
        goOn();
        goLater(kSettled);
      })) {}

void GuideManager::goLater(float seconds) {
  timer_ = ticker().after(seconds, [this] { go(); });
}

void GuideManager::goOn() {
  ++next_;
  waited_ = 0;
  isShown_ = false;
}

// A player in a hurry has closed the dialogs: whatever was meant for them goes together.
void GuideManager::passOver() {
  const auto isForDialog = [](const GuideLine& line) {
    return !line.screen.empty() && !canOpen(line.screen);
  };
  do goOn();
  while (next_ < lines_.size() && isForDialog(*lines_[next_ - 1]) && isForDialog(*lines_[next_]));
}

void GuideManager::rest() {
  layer_.clear();
  isShown_ = false;
}

bool GuideManager::isFreeMove() const {
  return next_ < lines_.size() && lines_[next_]->key == kFreeMove;
}

void GuideManager::go() {
  const int step = user().get<Guide>().step;
  BaseView* top = views().top();
  const bool inTown = top && views().first()->name() == "MainView";
  const bool isOver = top && top->name() == "Error";  // the game must be updated
  if (!inTown || isOver || !user().get<Guide>().isRunning()) {
    step_ = 0;
    return rest();
  }
  if (finishing_ || requests().awaited() > 0 || top->isArriving()) return goLater(0.1f);
  if (step != step_) begin(step);
  if (next_ == lines_.size()) return finish();

  if (top->name() == kResult && goalMissed()) {
    hasLost_ = true;
    returnToFight();
  }
  const GuideLine& line = *lines_[next_];
  if (line.node == kFight && !goalMissed()) {
    goOn();
    return go();
  }
  if (top->name() == kBattle && !hasFought_) return rest();  // waits for the battle's result
  const bool isThere = top->name() == line.screen;
  if (!isThere && isLeftToPlayer(*top)) return rest();
  // After a defeat the player may do whatever helps, for as long as it takes.
  if (!isThere && hasLost_ && goalMissed()) return rest();
  if (line.node == kFight && isTired(step)) return rest();
  if (playStoryBefore(line)) return;
  if (isThere || line.screen.empty()) return show(line, *top);

  // Home already, or the formation or the battle's result has been closed.
  if ((line.node == "homeBtn" && top->name() == "MainView") || isFreeMove() ||
      (line.screen == kResult && !goalMissed())) {
    goOn();
    return go();
  }
  layer_.cover();
  waited_ += kSettled;
  if (waited_ > (canOpen(line.screen) ? kPatience : kPatienceForDialog))
    passOver();
  else
    bringAlong(line.screen);
  goLater(kSettled);
}

void GuideManager::begin(int step) {
  // A new role comes with its first tanks. After a restart, or with a role in another district, the
  // player has seen it all.
  const auto& districts = loginModel().districts();
  const bool hadRole = std::any_of(districts.begin(), districts.end(),
                                   [](const DistrictInfo& district) { return district.head != 0; });
  isFirstTime_ = !hadRole && (step_ != 0 || views().top()->name() == "AwardGetDialog");
  step_ = step;
  next_ = 0;
  waited_ = 0;
  hasFought_ = false;
  hasLost_ = false;
  placesBefore_ = user().get<Garage>().formation;
  lines_.clear();
  for (const GuideLine& line : tables().of<GuideLine>()) {
    if (line.step == step && line.isPlayed && !isDone(line)) lines_.push_back(&line);
  }
}

void GuideManager::show(const GuideLine& line, BaseView& screen) {
  if (isShown_) return;
  if (line.isSpoken) {
    isShown_ = true;
    auto* letter =
        line.node.empty() ? nullptr : dynamic_cast<ScrollView*>(screen.lookFor(line.node));
    if (letter) letter->scrollTo({0, letter->innerSize().height});
    return layer_.say({.picture = line.picture(),
                       .speaker = line.speaker,
                       .text = line.text,
                       .onTheRight = line.onTheRight},
                      [this, letter] {
                        if (letter) letter->scrollTo({});
                        goOn();
                        go();
                      });
  }
  if (isFreeMove() && user().get<Garage>().formation == placesBefore_ && waited_ == 0) {
    rest();
    timer_ = ticker().every(kTimeToMove, [this] {
      waited_ = kTimeToMove;
      go();
    });
    return;
  }
  Node* target = targetOf(line, screen);
  // The same fight would be lost again while tanks stand aside.
  if (hasLost_ && line.node == kFight && isLit("mv_embattle")) target = screen.lookFor(kPrepare);
  if (!line.node.empty() && (!target || !target->shown())) {
    layer_.cover();
    if ((waited_ += kSettled) > kPatience) goOn();
    return goLater(kSettled);
  }
  isShown_ = true;
  layer_.point({.target = target, .arrow = line.arrow, .isOffer = isFreeMove() || hasLost_});
}

void GuideManager::finish() {
  if (goalMissed()) {
    returnToFight();
    return goLater(kSettled);
  }
  layer_.cover();
  if (hasFought_ && views().top()->name() == kBattle) views().top()->close();
  const bool isStory = !lines_.empty();
  finishing_ = requests().send(
      "guide.finish_step", {{"step", step_}},
      [this, isStory](const Reply& reply) {
        rest();
        showAwards(reply.awards());
        if (user().get<Guide>().step == Guide::finished && isStory) openView<FinishGuideDialog>();
        goLater(0);
      },
      [this](Refusal) { rest(); });
}

bool GuideManager::playStoryBefore(const GuideLine& line) {
  if (hasFought_) return false;
  const auto story = std::find_if(std::begin(kStories), std::end(kStories),
                                  [&](const Story& story) { return story.next == line.key; });
  if (story == std::end(kStories)) return false;
  layer_.clear();
  auto& battle =
      openView<BattleScene>(story->fight(tables(), user().player()), BattleEnd{.over = [this] {
                              if (std::exchange(hasFought_, true)) return;
                              rest();
                              goLater(0);
                            }});
  if (!isFirstTime_) return true;
  battle.find("skipBtn").setVisible(false);
  layer_.cover();
  return true;
}

void GuideManager::bringAlong(std::string_view screen) {
  if (BaseView* below = views().find(screen)) return views().closeAbove(*below);
  if (canOpen(screen)) goHome([screen] { openScreen(screen); });
}

bool GuideManager::goalMissed() const {
  return std::any_of(std::begin(kGoals), std::end(kGoals),
                     [&](const Goal& goal) { return goal.step == step_ && !hasWon(goal.won); });
}

void GuideManager::returnToFight() {
  const auto fight = std::find_if(lines_.begin(), lines_.end(),
                                  [](const GuideLine* line) { return line->node == kFight; });
  next_ = size_t(fight - lines_.begin());
  waited_ = 0;
  isShown_ = false;
}
