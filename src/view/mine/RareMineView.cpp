#include "view/mine/RareMineView.h"

#include <algorithm>

#include "engine/Button.h"
#include "manager/Game.h"
#include "view/Entrance.h"
#include "view/common/BuyOrUseDialog.h"
#include "view/common/followTime.h"
#include "view/mine/MineTip.h"
#include "view/mine/RareMineCell.h"
#include "widget/SceneTransition.h"
#include "widget/ViewStack.h"

namespace {

// Around the middle of the screen, three in a row.
constexpr Vec2 kFirst{-320, 138};
constexpr Size kApart{320, 244};
constexpr int kInRow = 3;

}  // namespace

RareMineView::RareMineView()
    : BaseView("view/mine/RareMineView"),
      area_(std::max(1, user().get<Mine>().rareMine ? areaOf(user().get<Mine>().rareMine)
                                                    : areaFor(tables(), user().commander().level))),
      own_(user().get<Mine>().rareMine),
      following_(followTime([this] {
        // Another player has taken the own one, or its time is over.
        if (std::exchange(own_, user().get<Mine>().rareMine) != own_) return load(area_);
        show();
      })) {
  hangFromTop({"KQ_20_15", "mineLevel", "addEnergyBtn", "exitBtn"});
  find<Button>("previousPage").onClick([this] { load(area_ - 1); });
  find<Button>("nextPage").onClick([this] { load(area_ + 1); });
  find<Button>("refreshBtn").onClick([this] { load(area_); });
  find<ImageView>("addEnergyBtn").onClick([] { openView<BuyOrUseDialog>(); });
  find<ImageView>("exitBtn").onClick([this] { close(); });
  show();
  load(area_);
}

void RareMineView::load(int area) {
  request_ = requests().send("rare_mine.area", {{"area", area}}, [this, area](const Reply& reply) {
    area_ = area;
    mines_ = reply.get<std::vector<RareMineState>>("mines");
    show();
  });
}

void RareMineView::show() {
  const auto areas = mineAreas(tables());
  const MineArea& area = areas.at(size_t(area_) - 1);
  find<Text>("mineLevel")
      .setText(std::to_string(area.band) + "-" + std::to_string(area.band + 10) + "级稀有矿区");
  find<Text>("pageNum").setText(std::to_string(area_));
  find<Button>("previousPage").setEnabled(area_ > 1, "这里是第一片矿区");
  find<Button>("nextPage").setEnabled(area_ < int(areas.size()), wordsOf(lastMineArea));
  find<Text>("energyTxt").setText(std::to_string(user().amount(AwardType::Energy)));
  Node& list = find("mineList");
  list.removeChildren();
  for (size_t i = 0; i < mines_.size(); ++i) {
    const RareMineState& mine = mines_[i];
    auto& cell = list.make<RareMineCell>(mine, user().now(), [mine] { openView<MineTip>(mine); });
    cell.setName("mine" + std::to_string(i + 1));
    cell.setPosition({kFirst.x + float(int(i) % kInRow) * kApart.width,
                      kFirst.y - float(int(i) / kInRow) * kApart.height});
  }
}
