#include "command/AwardCommand.h"
#include "manager/Game.h"
#include "rules/event/RechargeEvents.h"
#include "utils/NumberText.h"
#include "view/Entrance.h"
#include "view/operatingActivities/EventParts.h"
#include "view/operatingActivities/EventPictures.h"
#include "view/template/LadderRow.h"
#include "view/template/ListDialog.h"
#include "widget/ViewStack.h"

namespace {

// What the whole district recharges, and the two awards for it.
class AllRechargeDialog : public ListDialog {
 public:
  AllRechargeDialog()
      : ListDialog(
            eventTitle("all_recharge"),
            [this](int row) {
              return std::make_unique<LadderRow>(*ladder_, rungs_[size_t(row)], "全服充值%d元",
                                                 request_);
            },
            LadderRow::cell.size.height) {
    tabs({"全民奖励", "充值奖励"}, [this](int tab) {
      ladder_ = tab == 0 ? &allRechargeForAll : &allRechargeForRechargers;
      rungs_.clear();
      show();
    });
    watch_ = EventWatch([this] { show(); });
    requests().tell("state.refresh");  // the others' recharges
  }

 private:
  void show() {
    const auto run = allRecharge.run(tables(), user().player(), user().now());
    note(timeNoteOf(allRecharge));
    const int64_t count = run ? yuanOfAll(user().player(), *run) : 0;
    const bool forAll = ladder_ == &allRechargeForAll;
    redButton(foot("全服已累计充值" + shortNumber(count) + "元\n" +
                   (forAll ? "达到档位，每位指挥官都可领取" : "活动期间充值过的指挥官另领一份")),
              "充值", [] { openModule(ModuleType::Recharge); });
    rungs_ = rungsOf(*ladder_, std::move(rungs_));
    showRows(int(rungs_.size()));
  }

  const AnyLadder* ladder_ = &allRechargeForAll;
  std::vector<Rung> rungs_;
  PendingReply request_;
  EventWatch watch_;
};

const Entrance allRechargeEntrance{ModuleType::AllRecharge, [] { openView<AllRechargeDialog>(); }};

}  // namespace
