#include <algorithm>
#include <utility>

#include "command/AwardCommand.h"
#include "command/RefusalCommand.h"
#include "manager/Game.h"
#include "model/RedDotModel.h"
#include "rules/Ranking.h"
#include "rules/Tally.h"
#include "rules/event/RechargeEvents.h"
#include "utils/NumberText.h"
#include "view/Entrance.h"
#include "view/common/HelpDialog.h"
#include "view/common/followTime.h"
#include "view/operatingActivities/EventParts.h"
#include "view/operatingActivities/EventPictures.h"
#include "view/template/ListDialog.h"
#include "view/template/ListRow.h"
#include "widget/ViewStack.h"

namespace {

bool canClaim() {
  return !whyNotClaimDoyen(tables(), user().player(), user().now());
}

// The ranking by recharge, with what each place requires and brings.
class RechargeDoyenDialog : public ListDialog {
 public:
  RechargeDoyenDialog()
      : ListDialog(eventTitle("recharge_doyen"), [this](int row) { return rowOf(size_t(row)); }) {
    show();
    following_ = followTime([this] { show(); });
  }

 private:
  void load() {
    list_ = requests().send("recharge_doyen.list", {}, [this](const Reply& reply) {
      holders_ = reply.get<std::vector<RankRow>>("rows");
      own_ = reply.get<int64_t>("own");
      show();
      const auto own = std::ranges::find(holders_, user().commander().id, &RankRow::player);
      if (own != holders_.end()) this->list().scrollTo(own->place - 1);
    });
  }

  void show() {
    const Time now = user().now();
    const auto run = rechargeDoyen.run(tables(), user().player(), now);
    const bool claiming = run && now >= doyenCloses(*run);
    note(!run       ? "活动已结束"
         : claiming ? "排名已定，领奖剩余 " + timeLeftText(run->end - now)
                    : "排名剩余 " + timeLeftText(doyenCloses(*run) - now));
    const int64_t own = tallyOf(user().player()).since(run, rechargeDoyen, Act::Recharged);
    if (own != std::exchange(counted_, own)) load();
    if (!own_) return showRows(0, "正在查看排名");
    const auto place = std::ranges::find(holders_, user().commander().id, &RankRow::player);
    const bool placed = place != holders_.end();
    Node& foot = this->foot("计入排名的充值 " + shortNumber(*own_) + "元，" +
                            (placed     ? "第" + std::to_string(place->place) + "名"
                             : claiming ? "未上榜"
                                        : "暂未上榜") +
                            (claiming ? "\n现在充值不再计入排名，上榜者请及时领奖"
                                      : "\n最后" + std::to_string(doyenClaimDays) +
                                            "天凭名次领奖，充值不再计入，奖励逾期作废"));
    if (run && !claiming)
      redButton(foot, "充值", [] { openModule(ModuleType::Recharge); });
    else
      foot.find("redBtn").removeChildren();
    blueButton(foot, "规则", [] { openHelp(kRules); });
    showRows(int(tables().of<RechargeDoyenEntity>().size()));
  }

  std::unique_ptr<Node> rowOf(size_t row) {
    const auto& rank = tables().of<RechargeDoyenEntity>().rows()[row];
    const auto holder = std::ranges::find(holders_, rank.id, &RankRow::place);
    const bool held = holder != holders_.end();
    auto item = std::make_unique<ListRow>(ListRow::Content{
        .name = "第" + std::to_string(rank.id) + "名  " + (held ? holder->name : "虚位以待"),
        .line = "至少充值" + std::to_string(rank.amount) + "元" +
                (held ? "，已充" + shortNumber(holder->score) + "元" : ""),
        .awards = rank.award});
    if (held && holder->player == user().commander().id) {
      const auto run = rechargeDoyen.run(tables(), user().player(), user().now());
      const bool claimed = run && stateOf<DoyenClaim>(user().player(), *run).claimed;
      if (claimed) {
        item->stamp();
        return item;
      }
      const auto no = whyNotClaimDoyen(tables(), user().player(), user().now());
      redButton(*item, "领取", [this] {
        claim_ = requests().send("recharge_doyen.claim", {},
                                 [](const Reply& reply) { showAwards(reply.awards()); });
      }).setEnabled(!no, wordsOf(no));
    }
    return item;
  }

  static constexpr int kRules = 21;
  std::vector<RankRow> holders_;
  std::optional<int64_t> own_;  // yuan that count; none until the answer is there
  int64_t counted_ = -1;        // the player's own recharge when the ranking was loaded
  PendingReply list_, claim_;
  Subscription following_;
};

const Entrance rechargeDoyenEntrance{ModuleType::RechargeDoyen,
                                     [] { openView<RechargeDoyenDialog>(); }};
const RedDotRule rechargeAwardWaits{"recharge_doyen", canClaim};

}  // namespace
