#include "view/fightJapan/FightJapanView.h"

#include <algorithm>

#include "command/AwardCommand.h"
#include "command/RefusalCommand.h"
#include "engine/Display.h"
#include "engine/ScrollView.h"
#include "engine/Ticker.h"
#include "manager/Game.h"
#include "model/FightJapanGarageModel.h"
#include "model/RedDotModel.h"
#include "rules/battle/Defeats.h"
#include "rules/garage/Odds.h"
#include "view/Alert.h"
#include "view/Entrance.h"
#include "view/activity/MoreAttempts.h"
#include "view/common/HelpDialog.h"
#include "view/common/RedDot.h"
#include "view/fightJapan/ChestInfoDialog1.h"
#include "view/fightJapan/EncourageDialog.h"
#include "view/fightJapan/EnemyInfoDialog.h"
#include "view/fightJapan/ExChestCell.h"
#include "view/fightJapan/ExEnemyCell.h"
#include "view/fightJapan/ExchangeDialog.h"
#include "view/fightJapan/SpeakDialog.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

constexpr int kHelp = 4;
constexpr Size kMap{1829, 720}, kBar{1280, 109};
constexpr float kClear = 60;      // distance from the next stop to the fog
constexpr Vec2 kPointer{-66, 0};  // from the stop to the tip that points at it

std::string lineOfAttempts() {
  return "今日剩余次数：" + std::to_string(expeditionsLeft(user().player(), user().now())) + "次";
}

const Entrance entrance{ModuleType::Expedition, [] { openView<FightJapanView>(); }, nullptr,
                        [] { return expeditionsLeft(user().player(), user().now()); }};

const Expedition& run() {
  return user().get<Expedition>();
}

// To a chest, or to an enemy. One who has beaten the player today must be weaker than the tanks
// that are left.
bool mayGoOn() {
  const Player& player = user().player();
  const int next = run().passed + 1;
  if (!whyNotOpenChest(tables(), player, next)) return true;
  const TankPlaces team = withReserves(tables(), player, expeditionTeam(player));
  if (whyNotFight(tables(), player, next, team)) return false;
  if (!hasLostToday(player, BattleType::Expedition, user().now())) return true;
  const RoadEnemy& enemy =
      run().enemies.at(size_t(roadOf(tables()).at(size_t(next) - 1).enemy) - 1);
  return winsMostly(tables(), expeditionFormation(tables(), player, team),
                    formationOf(tables(), enemy));
}

// A new run would give up the one in progress.
bool mayBeginAnew() {
  return !mayGoOn() && hasAttempt(run().attempts, expeditionTerms);
}

const RedDotRule waits{"expedition", [] { return mayGoOn() || mayBeginAnew(); }};

}  // namespace

FightJapanView::FightJapanView() : BaseView("view/fightJapan/FightJapanView") {
  find<Button>("encourageBtn").onClick([] { openView<EncourageDialog>(); });
  find<Button>("exchangeBtn").onClick([] { openView<ExchangeDialog>(); });
  find<Button>("againBtn").onClick([this] { askToStartAgain(); });
  find<Button>("helpBtn").onClick([] { openHelp(kHelp); });
  useHeader("Resources/fight_japan/title.png");
  changed_ = user().onChange([this] { show(); });
  Node& pointer = find("arrowTip");
  pointer.setAnchor({0.5f, 0});
  pointer.setRotation(-90);  // from the left: above stands the enemy's name
  show();
  if (run().enemies.empty()) setOut();
}

void FightJapanView::fit() {
  BaseView::fit();
  // The map covers the whole screen, the bar below it the whole edge; the controls keep to the
  // stage.
  const Rect screen = Display::get().screen();
  auto& map = find<ScrollView>("mapScrollView");
  const float scale = std::max(1.f, screen.height / kMap.height);
  map.setScale(scale);
  map.setPosition({screen.x, screen.y});
  map.setSize({std::min(screen.width / scale, kMap.width), kMap.height});
  auto& bar = find<ImageView>("Image_3_0");
  bar.setSize({std::max(screen.width, kBar.width), kBar.height - screen.y});
  bar.setPosition({0, (kBar.height + screen.y) / 2});
  if (auto* officer = dynamic_cast<SpeakDialog*>(lookFor("SpeakDialog"))) {
    officer->fit(layout().size());
  }
}

void FightJapanView::setTop(bool top) {
  if (top) letOfficerSpeak();
}

void FightJapanView::setOut() {
  request_ = requests().send("expedition.set_out", {}, [this](const Reply& reply) {
    FightJapanGarageModel::get().forget();
    shownStop_ = -1;
    spoken_ = false;
    show();
    if (!reply.awards().empty()) showAwards(reply.awards());
  });
}

void FightJapanView::askToStartAgain() {
  useAttempt(run().attempts, expeditionTerms, "expedition.buy_attempt", [this] {
    const bool isOver = run().passed == int(roadOf(tables()).size());
    if (isOver) return setOut();
    confirm("重新开始将回到起点，战损和鼓舞加成全部清空，确定吗？", [this] { setOut(); });
  });
}

Vec2 FightJapanView::placeOf(int stop) {
  return find("enemy_" + std::to_string(stop)).position();
}

void FightJapanView::show() {
  find<Text>("leftTimeTxt").setText(lineOfAttempts());
  find<Button>("againBtn")
      .setEnabled(mayPlay(run().attempts, expeditionTerms),
                  whyNotPlay(run().attempts, expeditionTerms));
  setRedDot(find("againBtn"), mayBeginAnew());
  find<Button>("encourageBtn")
      .setEnabled(enemiesAhead(tables(), run().passed) > 0, wordsOf(nobodyLeftToFight));
  const auto road = roadOf(tables());
  for (size_t i = 0; i < road.size(); ++i) addMarker(int(i) + 1, road[i]);
  showFog();

  const int next = run().passed + 1;
  Node& pointer = find("arrowTip");
  pointer.setVisible(next <= int(road.size()) && !run().enemies.empty());
  if (pointer.visible()) pointer.setPosition(placeOf(next) + kPointer);
  if (next != shownStop_) {
    shownStop_ = next;
    auto& map = find<ScrollView>("mapScrollView");
    const float x = placeOf(std::min(next, int(road.size()))).x;
    map.scrollTo({x - map.size().width / 2, 0});
  }
}

void FightJapanView::addMarker(int stop, const RoadStop& what) {
  Node& place = find("enemy_" + std::to_string(stop));
  place.removeChildren();
  if (run().enemies.empty()) return;
  const bool passed = stop <= run().passed, isNext = stop == run().passed + 1;
  if (what.chest) {
    using State = ExChestCell::State;
    place.make<ExChestCell>(passed   ? State::Opened
                            : isNext ? State::Reached
                                     : State::Ahead,
                            [this, stop, &chest = *what.chest] { tapChest(stop, chest); });
    return;
  }
  const RoadEnemy& enemy = run().enemies.at(size_t(what.enemy) - 1);
  auto& cell =
      place.make<ExEnemyCell>(stageOf(tables(), enemy).name, passed, [this, passed, isNext] {
        if (isNext) {
          goOn();
        } else {
          passed ? toast("此处守敌已被击败") : showRefusal(notTheNextStop);
        }
      });
  setRedDot(cell.find("enemyBtn"), isNext && mayGoOn());
}

void FightJapanView::tapChest(int stop, const ExpeditionChest& chest) {
  if (stop != run().passed + 1) {
    openView<ChestInfoDialog1>(chest);
    return;
  }
  request_ = requests().send("expedition.open_chest", {{"stop", stop}},
                             [](const Reply& reply) { showAwards(reply.awards()); });
}

// To the next enemy, with what lies in the chests on the way.
void FightJapanView::goOn() {
  const auto road = roadOf(tables());
  const int stop = run().passed + 1;
  if (stop > int(road.size())) return views().closeAbove(*this);  // the last battle's pages
  if (!road[size_t(stop) - 1].chest) {
    openView<EnemyInfoDialog>(stop, [this] { goOn(); });
    return;
  }
  request_ = requests().send("expedition.open_chest", {{"stop", stop}}, [this](const Reply& reply) {
    goOn();
    showAwards(reply.awards());
  });
}

// The road turns back once: what has been seen stays clear.
void FightJapanView::showFog() {
  Node& fog = find("fogPic");
  const int stops = int(roadOf(tables()).size());
  fog.setVisible(run().passed < stops);
  float edge = 0;
  for (int stop = 1; stop <= std::min(run().passed + 1, stops); ++stop) {
    edge = std::max(edge, placeOf(stop).x);
  }
  fog.setPosition({edge + kClear, 360});
}

void FightJapanView::letOfficerSpeak() {
  const auto road = roadOf(tables());
  const bool atBoss = run().passed < int(road.size()) && !run().enemies.empty() &&
                      road[run().passed].enemy == int(run().enemies.size());
  if (Node* officer = lookFor("SpeakDialog"); officer && !atBoss) officer->remove();  // beaten
  if (!atBoss || spoken_) return;
  spoken_ = true;
  layout().make<SpeakDialog>().fit(layout().size());
}
