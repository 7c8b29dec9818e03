#include "view/operatingActivities/pay_rebate/PayRebateDialog.h"

#include <algorithm>

#include "command/AwardCommand.h"
#include "command/RefusalCommand.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/event/PayRebate.h"
#include "utils/NumberText.h"
#include "view/Entrance.h"
#include "view/common/AwardRow.h"
#include "view/common/Ground.h"
#include "view/common/Rim.h"
#include "view/common/followTime.h"
#include "view/operatingActivities/EventParts.h"
#include "view/operatingActivities/pay_rebate/PayRebateCell.h"
#include "view/style/Type.h"
#include "view/template/LadderRow.h"
#include "view/template/Parts.h"
#include "widget/ViewStack.h"

namespace {

constexpr Rect kTiers{3, 10, PayRebateCell::size.width, 328};

const Entrance entrance{ModuleType::PayRebate, [] {
                          const auto* rebate = rebateNow(tables(), user().player(), user().now());
                          if (!rebate) return showRefusal(eventOver);
                          openView<PayRebateDialog>(*rebate);
                        }};

}  // namespace

PayRebateDialog::PayRebateDialog(const AnyLadder& rebate)
    : BaseDialog("view/operatingActivities/pay_rebate/PayRebateDialog"),
      rebate_(rebate),
      tiers_(find("bg"), kTiers, {.size = PayRebateCell::size}, [this](int row) {
        const Rung& rung = rungs_[size_t(row)];
        return std::make_unique<PayRebateCell>(
            rebate_, rung, [this, id = rung.id] { claim_ = claimAward(rebate_, id); });
      }) {
  addRim(find("bg"));
  useCloseControl("closeBtn");
  closeOutside();
  show();
  showPrize();
  tiers_.scrollTo(firstReady(rungs_));
  following_ = followTime([this] { show(); }, [this] { showTime(); });
}

// What the highest sum brings.
void PayRebateDialog::showPrize() {
  Node& face = find("bg");
  face.make<Sprite>("Resources/operatingActivities/title/pay_rebate.png").setPosition({368, 584});
  addGround(face, {0, 342, face.size().width, 200});
  auto& time = face.make<Text>("剩余时间");
  time.setStyle(type::small(ink::kQuiet));
  time.setPosition({645, 434});
  addAwardRow(face, {368, 474}, rebate_.awardOf(tables(), user().player(), rungs_.back().id));
}

void PayRebateDialog::show() {
  showTime();
  if (!rebate_.terms().event->run(tables(), user().player(), user().now())) return;
  const int64_t total = rechargedFor(rebate_, tables(), user().player(), user().now());
  find<Text>("total_num").setText(std::to_string(total) + "元");
  rungs_ = rungsOf(rebate_);
  const auto next =
      std::ranges::find_if(rungs_, [&](const Rung& rung) { return rung.progress.need > total; });
  find<Text>("need_num")
      .setText(next == rungs_.end()
                   ? "已达成全部档位"
                   : "再充值" + std::to_string(next->progress.need - total) + "元可获得下级奖励");
  tiers_.show(int(rungs_.size()));
}

void PayRebateDialog::showTime() {
  const auto run = rebate_.terms().event->run(tables(), user().player(), user().now());
  find<Text>("remain_time").setText(run ? clockText(run->end - user().now()) : "已结束");
}
