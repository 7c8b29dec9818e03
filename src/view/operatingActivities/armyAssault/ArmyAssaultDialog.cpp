#include "view/operatingActivities/armyAssault/ArmyAssaultDialog.h"

#include <algorithm>

#include "command/AwardCommand.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/event/ArmyAssault.h"
#include "view/Entrance.h"
#include "view/common/RedDot.h"
#include "view/common/followTime.h"
#include "view/operatingActivities/EventParts.h"
#include "view/operatingActivities/armyAssault/SupplyRankCell.h"
#include "view/style/Type.h"
#include "view/template/LadderRow.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

constexpr Rect kRanks{-466, -196, SupplyRankCell::size.width, 286};

const Entrance entrance{ModuleType::ArmyAssault, [] { openView<ArmyAssaultDialog>(); }};

// Up to a row's mark, which stands in the middle of its tenth, when its number is reached.
float fillFor(int64_t taken) {
  float from = 0, mark = 5;
  int64_t last = 0;
  for (const AssaultPacks& row : tables().of<AssaultPacks>()) {
    if (taken < row.times) {
      return from + (mark - from) * float(taken - last) / float(row.times - last);
    }
    from = mark, mark += 10, last = row.times;
  }
  return 100;
}

}  // namespace

ArmyAssaultDialog::ArmyAssaultDialog()
    : BaseDialog("view/operatingActivities/armyAssault/ArmyAssaultDialog"),
      ranks_(find("container"), kRanks, {.size = SupplyRankCell::size},
             [this](int row) { return std::make_unique<SupplyRankCell>(rows_[size_t(row)]); }) {
  useFrame(1, "Resources/operatingActivities/title/army_assault.png");
  closeOutside();
  for (const AssaultPacks& row : tables().of<AssaultPacks>()) {
    const std::string number = "num_" + std::to_string(row.id);
    find<Text>(number + "_l").setText(std::to_string(row.times));
    auto& packs = find<Text>(number + "_r");
    packs.setText(std::to_string(row.award.front().num));
    auto& pack = packs.make<Sprite>("Resources/operatingActivities/army_assault/pack.png");
    pack.setPosition({34, packs.size().height / 2});
  }
  auto& rule =
      find("container").make<Text>("每日" + std::to_string(assaultHour) + "点按排名加发银币");
  rule.setStyle(type::small(ink::kQuiet));
  rule.setAnchor({1, 0.5f});
  rule.setPosition({kRanks.x + kRanks.width - 4, find("supplyInfo").position().y});
  // The packs stand in the light, behind them nothing else.
  Node& prize = find("Image_21_0");
  auto& light = prize.make<Sprite>("Resources/operatingActivities/army_assault/prize.jpg");
  light.setPosition({prize.size().width / 2, prize.size().height / 2});
  find<Button>("toBtn").onClick([] { openModule(ModuleType::Supply); });
  find<Button>("openGiftBtn").onClick([this] { openPacks(); });
  show();
  following_ = followTime([this] { show(); });
  load();
}

void ArmyAssaultDialog::show() {
  find<Text>("remainTime").setText(timeLeftOf(armyAssault));
  rungs_ = rungsOf(assaultPacks);
  if (!armyAssault.run(tables(), user().player(), user().now())) return;
  const int64_t taken = suppliesInAssault(tables(), user().player(), user().now());
  find<Text>("supplyInfo").setText("我的补给次数：本期" + std::to_string(taken));
  find<LoadingBar>("bar").setPercent(fillFor(taken));
  int64_t packs = 0;
  for (const Rung& rung : rungs_) {
    if (rung.isReady()) packs += tables().of<AssaultPacks>().at(rung.id).award.front().num;
  }
  find<Text>("giftNumTxt").setText("已拥有：" + std::to_string(packs));
  find<Button>("openGiftBtn").setBright(packs > 0);  // a tap tells why
  setRedDot(find("openGiftBtn"), packs > 0);
}

void ArmyAssaultDialog::load() {
  ranking_ =
      requests().send("ranking.list", {{"name", "army_assault"}}, [this](const Reply& reply) {
        rows_ = reply.get<std::vector<RankRow>>("rows");
        ranks_.show(int(rows_.size()));
      });
}

// Those of one number of supplies at a time.
void ArmyAssaultDialog::openPacks() {
  const auto ready = std::ranges::find_if(rungs_, &Rung::isReady);
  if (ready == rungs_.end()) {
    const bool all = std::ranges::all_of(rungs_, &Rung::claimed);
    return toast(all ? "本期大礼包已全部领取" : "继续补给可获得大礼包");
  }
  opening_ = claimAward(assaultPacks, ready->id);
}
