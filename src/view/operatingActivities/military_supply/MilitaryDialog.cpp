#include "view/operatingActivities/military_supply/MilitaryDialog.h"

#include <array>

#include "manager/Game.h"
#include "model/RedDotModel.h"
#include "rules/Holdings.h"
#include "rules/event/MilitarySupply.h"
#include "utils/NumberText.h"
#include "view/Entrance.h"
#include "view/common/RedDot.h"
#include "view/common/followTime.h"
#include "view/operatingActivities/EventPictures.h"
#include "view/template/LadderRow.h"
#include "view/template/OfferDialog.h"
#include "widget/ViewStack.h"

namespace {

struct Page {
  const char* ladder;
  const char* condition;
};
constexpr std::array<Page, 3> kPages{{{"military_supply_task", ""},
                                      {"military_supply_login", "登录%d天"},
                                      {"military_supply_recharge", "充值%d钻石"}}};

const AnyLadder& ladderOf(int tab) {
  return *AnyLadder::find(kPages[size_t(tab)].ladder);
}

template <int tab>
bool waits() {
  return awardWaits(tables(), user().player(), ladderOf(tab), user().now());
}
const RedDotRule dots[] = {
    {"military_tab_1", waits<0>}, {"military_tab_2", waits<1>}, {"military_tab_3", waits<2>}};

const Entrance entrance{ModuleType::MilitarySupply, [] { openView<MilitaryDialog>(); }};

void openShop() {
  openView<OfferDialog>(OfferDialog::Look{.shop = "military_supply",
                                          .title = eventTitle("military_supply"),
                                          .hint = "活动结束后商店关闭",
                                          .tabs = {"军资兑换", "特惠礼包"},
                                          .toasts = true});
}

}  // namespace

MilitaryDialog::MilitaryDialog()
    : ListDialog(
          eventTitle("military_supply"),
          [this](int row) {
            return std::make_unique<LadderRow>(ladderOf(tab_), rungs_[size_t(row)],
                                               kPages[size_t(tab_)].condition, request_);
          },
          LadderRow::cell.size.height) {
  tabs({"军资任务", "登录军资", "充值军资"}, [this](int tab) {
    tab_ = tab;
    show();
    list().scrollTo(firstReady(rungs_));
  });
  for (int tab = 1; tab <= int(kPages.size()); ++tab) {
    const std::string number = std::to_string(tab);
    addRedDot(find("tabs/tab" + number), "military_tab_" + number);
  }
  following_ = followTime([this] { show(); });
}

void MilitaryDialog::show() {
  const Time now = user().now();
  note(timeNoteOf(militarySupply));
  const int64_t held = amountOf(user().player(), AwardType::SupplyPoint, 0, now);
  redButton(
      foot("完成任务、攻打战役积攒军资点，到军资商店兑换物资\n现有军资点 " + shortNumber(held)),
      "军资商店", openShop);
  rungs_ = rungsOf(ladderOf(tab_));
  showRows(int(rungs_.size()));
}
