#include "view/mine/PlunderView.h"

#include <algorithm>
#include <functional>
#include <tuple>

#include "command/RefusalCommand.h"
#include "engine/Button.h"
#include "manager/Game.h"
#include "model/GarageModel.h"
#include "model/StrongModel.h"
#include "rules/garage/Odds.h"
#include "utils/NumberText.h"
#include "view/Alert.h"
#include "view/battle/showFight.h"
#include "view/mine/OilList.h"
#include "view/mine/PlunderCell.h"
#include "view/mine/UpgradeMineTip.h"
#include "view/style/Type.h"
#include "view/template/Parts.h"
#include "widget/ViewStack.h"

namespace {

constexpr float kOil = 190;  // height above the middle

}  // namespace

PlunderView::PlunderView()
    : BaseView("view/mine/PlunderView"),
      list_(find("plunderList"), {0, 0, PlunderCell::cell.width, PlunderCell::cell.height},
            {.size = PlunderCell::cell, .origin = PlunderCell::origin},
            [this](int row) {
              const MineTarget& target = targets_[size_t(row)];
              auto cell =
                  std::make_unique<PlunderCell>(target, [this, target] { askToRaid(target); });
              cell->setZ(-row);  // its badge reaches over the next one
              return cell;
            }),
      changed_(user().onChange([this] { show(); })) {
  letWindBlow();
  list_.scroll().setDirection(ScrollView::Direction::Horizontal);
  list_.scroll().setBounce(true);
  Node& middle = find("plunderList");
  auto& oil = middle.make<OilList>();
  oil.setPosition(
      {(middle.size().width - OilList::size.width) / 2, middle.size().height / 2 + kOil});
  find<ImageView>("upPlunder").onClick([] { openUpgradeMineTip(MineUpgrade::Plundering); });
  auto& caption = find("upPlunder").make<Text>("提升掠夺", 24);
  caption.setStyle(type::name());
  caption.setPosition({103, 46});
  find<Button>("refreshBtn").onClick([this] { load("mine.refresh_targets"); });
  auto& price = find("refreshBtn").make<Text>("体力-" + std::to_string(targetEnergy), 20);
  price.setStyle(type::onPicture(type::small()));
  price.setPosition({97, 94});
  useHeader("Resources/mine/title_plunder.png");
  show();
  load("mine.targets");
}

void PlunderView::fit() {
  BaseView::fit();
  // As many cards as the screen is wide, in its middle.
  const Size cell = PlunderCell::cell;
  const float width = std::min(layout().size().width - 12, float(targets_.size()) * cell.width);
  Node& middle = find("plunderList");
  ScrollView& scroll = list_.scroll();
  scroll.setSize({std::max(1.f, width), cell.height});
  scroll.setPosition(
      {(middle.size().width - width) / 2, (middle.size().height - cell.height) / 2 - 20});
  list_.show(int(targets_.size()));
}

void PlunderView::load(const std::string& request) {
  power_ = formationPower();
  request_ = requests().send(request, {}, [this](const Reply& reply) {
    targets_ = reply.get<std::vector<MineTarget>>("targets");
    // Robbers first, then the richest of those that can be beaten.
    std::ranges::stable_sort(targets_, std::greater(), [](const MineTarget& target) {
      return std::tuple(target.revenge, colorOfOdds(target.odds) != ink::kRed, target.stock);
    });
    fit();
  });
}

void PlunderView::askToRaid(const MineTarget& target) {
  if (const auto no = whyNotRaid(user().player(), target.id, user().now())) {
    return showRefusal(*no);
  }
  if (target.odds >= goodOdds) return raid(target);
  confirm((target.revenge ? "向" : "掠夺") + target.name + (target.revenge ? "复仇" : "的矿区") +
              "？\n对方战力" + shortNumber(target.power) + "，我方战力" +
              shortNumber(formationPower()) + "\n" + oddsText(target.odds) + "，获胜可得约" +
              shortNumber(plunderOf(target.stock)) + "银币" +
              (target.revenge ? "，不消耗油料" : ""),
          [this, target] { raid(target); });
}

void PlunderView::raid(const MineTarget& target) {
  request_ = requests().send(
      "mine.raid", {{"target", target.id}, {"power", target.power}, {"stock", target.stock}},
      [](const Reply& reply) { showFight(reply); },
      [this](Refusal why) {
        // Another was quicker, or the target has armed.
        if (why == nothingToPlunder || why == enemyStronger) load("mine.targets");
      });
}

void PlunderView::show() {
  find<Sprite>("plunderLevel")
      .setPicture("Resources/mine/plunder_level_" + std::to_string(user().get<Mine>().plundering) +
                  ".png");
  const bool mayRise = nextLevel(tables(), user().get<Mine>(), MineUpgrade::Plundering);
  find("upPlunder").setDimmed(!mayRise);
  // The odds have changed.
  if (!request_ && !targets_.empty() && formationPower() != power_) load("mine.targets");
}
