#include "view/activity/BattleRoomView.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "engine/Display.h"
#include "manager/Game.h"
#include "model/RedDotModel.h"
#include "rules/event/GunnerTraining.h"
#include "view/Entrance.h"
#include "view/activity/RoomCell.h"
#include "widget/ViewStack.h"

namespace {

constexpr Size kCard{311, 508};
constexpr float kBottom = 56;

struct Mode {
  const char* key;
  ModuleType module;
};

// By the level at which they open.
constexpr Mode kModes[] = {
    {"gunner_train", ModuleType::GunnerTraining},
    {"arena", ModuleType::Arena},
    {"invade", ModuleType::Invasion},
    {"classicBattle", ModuleType::ClassicBattle},
    {"reward", ModuleType::Missions},
    {"legion_escort", ModuleType::LegionEscort},
    {"group_battles", ModuleType::GroupBattle},
    {"inspection", ModuleType::Inspection},
    {"expedition", ModuleType::Expedition},
    {"interservice", ModuleType::CrossServer},
    {"boss", ModuleType::WorldBoss},
    {"gold_bunker", ModuleType::GoldBunker},
    {"warfarejigsaws", ModuleType::WarPicture},
    {"soul_road", ModuleType::SoulRoad},
    {"single_hero", ModuleType::LoneHero},
    {"overawe", ModuleType::Reputation},
};

std::vector<Mode> modes() {
  std::vector<Mode> built;
  std::copy_if(std::begin(kModes), std::end(kModes), std::back_inserter(built),
               [](const Mode& mode) { return hasEntrance(mode.module); });
  // While its event doesn't run, nothing can be done there for weeks.
  std::ranges::stable_partition(built, [](const Mode& mode) {
    return mode.module != ModuleType::GunnerTraining ||
           gunnerTraining.run(tables(), user().player(), user().now());
  });
  return built;
}

const Entrance entrance{ModuleType::BattleRoom, [] { openView<BattleRoomView>(); }};

const RedDotRule waiting{"mv_bat_room", [] {
                           const auto all = modes();
                           return std::any_of(all.begin(), all.end(),
                                              [](const Mode& mode) { return isLit(mode.key); });
                         }};

}  // namespace

BattleRoomView::BattleRoomView()
    : BaseView("view/activity/BattleRoomView"),
      list_(layout(), {0, kBottom, 1080, kCard.height}, {.size = kCard}, [](int row) {
        const Mode mode = modes()[size_t(row)];
        return std::make_unique<RoomCell>(mode.key, mode.module);
      }) {
  list_.scroll().setDirection(ScrollView::Direction::Horizontal);
  list_.scroll().setZ(-1);  // below the shades at both ends
  find("bg").setZ(-2);
  useHeader("Resources/activity/title.png");
}

Node* BattleRoomView::cardOf(const std::string& key) {
  const auto all = modes();
  const auto mode = std::ranges::find(all, key, &Mode::key);
  if (mode == all.end()) return nullptr;
  list_.scrollTo(int(mode - all.begin()));
  return list_.scroll().lookFor(key);
}

// Many cards run from edge to edge of the screen, few stand in its middle.
void BattleRoomView::fit() {
  BaseView::fit();
  const Rect screen = Display::get().screen();
  const float scale = layout().scale().x;
  const float left = screen.x / scale, width = screen.width / scale;
  find("mask_left").setPosition({left, 0});
  find("mask_right").setPosition({left + width, 0});
  const int count = int(modes().size());
  const float row = std::min(width, kCard.width * float(count));
  // Cards that fill the screen exactly would look like all there are.
  const float fitting = row / kCard.width, whole = std::floor(fitting);
  const float size = row == width && fitting < whole + .2f ? fitting / (whole + .3f) : 1;
  ScrollView& cards = list_.scroll();
  cards.setScale(size);
  cards.setPosition({left + (width - row) / 2, kBottom + kCard.height * (1 - size) / 2});
  cards.setSize({row / size, kCard.height});
  list_.show(count);
  showWaiting();
}

void BattleRoomView::setTop(bool top) {
  if (!top && !visible()) wasHidden_ = true;
}

// The cards don't move before the player's eyes.
void BattleRoomView::resumed() {
  list_.refresh();
  if (std::exchange(wasHidden_, false)) showWaiting();
}

// Once all that can be seen is done, the next card with a red dot comes into sight.
void BattleRoomView::showWaiting() {
  const auto all = modes();
  const ScrollView& cards = list_.scroll();
  const float left = cards.offset().x, right = left + cards.size().width;
  int before = -1, after = -1;
  for (int card = 0; card < int(all.size()); ++card) {
    if (!isLit(all[size_t(card)].key)) continue;
    const float x = kCard.width * float(card);
    if (x + 1 > left && x + kCard.width - 1 < right) return;
    int& next = x < left ? before : after;
    if (next < 0) next = card;
  }
  const int next = after < 0 ? before : after;
  if (next < 0) return;
  list_.scrollTo(int(all.size()) - 1);  // from the right, so that others follow it
  list_.scrollTo(next);
}
