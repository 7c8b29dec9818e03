#include <algorithm>

#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/event/RechargeEvents.h"
#include "utils/NumberText.h"
#include "view/Entrance.h"
#include "view/common/followTime.h"
#include "view/operatingActivities/EventParts.h"
#include "view/operatingActivities/EventPictures.h"
#include "view/template/LadderRow.h"
#include "view/template/ListDialog.h"
#include "widget/ViewStack.h"

namespace {

// A tier with its award for everybody and the further one for those who have recharged.
class AllRechargeRow : public BaseItem {
 public:
  AllRechargeRow(const Rung& forAll, const Rung& forRechargers, PendingReply& request)
      : BaseItem("view/operatingActivities/recharge/AllRechargeRow") {
    const auto [have, need] = forAll.progress;
    find<Text>("condition").setText("全服充值" + std::to_string(need) + "元");
    find<LoadingBar>("bar").setPercent(100.f * float(std::min(have, need)) / float(need));
    find<Text>("progress").setText(shortNumber(std::min(have, need)) + "/" + shortNumber(need));
    showRung(find("forAll"), allRechargeForAll, forAll, request);
    showRung(find("forRechargers"), allRechargeForRechargers, forRechargers, request);
  }
};

// What the whole district recharges, and the two awards for it.
class AllRechargeDialog : public ListDialog {
 public:
  AllRechargeDialog()
      : ListDialog(
            eventTitle("all_recharge"),
            [this](int row) {
              return std::make_unique<AllRechargeRow>(forAll_[size_t(row)],
                                                      forRechargers_[size_t(row)], request_);
            },
            LadderRow::cell.size.height) {
    show();
    list().scrollTo(std::min(firstReady(forAll_), firstReady(forRechargers_)));
    following_ = followTime([this] { show(); });
    requests().tell("state.refresh");  // the others' recharges
  }

 private:
  void show() {
    note(timeNoteOf(allRecharge));
    forAll_ = rungsOf(allRechargeForAll);
    forRechargers_ = rungsOf(allRechargeForRechargers);
    redButton(foot("全服已累计充值" + shortNumber(forAll_.front().progress.have) +
                   "元\n达到档位，每位指挥官都可领取；活动期间充值过的另领一份"),
              "充值", [] { openModule(ModuleType::Recharge); });
    showRows(int(forAll_.size()));
  }

  std::vector<Rung> forAll_, forRechargers_;
  PendingReply request_;
  Subscription following_;
};

const Entrance allRechargeEntrance{ModuleType::AllRecharge, [] { openView<AllRechargeDialog>(); }};

}  // namespace
