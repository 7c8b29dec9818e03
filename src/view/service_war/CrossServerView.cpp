#include "view/service_war/CrossServerView.h"

#include "command/RefusalCommand.h"
#include "manager/Game.h"
#include "model/RedDotModel.h"
#include "rules/Holdings.h"
#include "utils/AwardUtils.h"
#include "utils/HeadPicture.h"
#include "utils/NumberText.h"
#include "view/Alert.h"
#include "view/Entrance.h"
#include "view/activity/MoreAttempts.h"
#include "view/contest/DuelView.h"
#include "view/service_war/Welfare.h"
#include "view/template/ListRow.h"
#include "view/template/OfferDialog.h"
#include "view/template/RankingDialog.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

const std::string kHour = std::to_string(crossHour);

const CrossServer& state() {
  return user().get<CrossServer>();
}

int attemptsNow() {
  return state().attempts.left(crossTerms, user().now());
}

const Entrance entrance{ModuleType::CrossServer, [] { openView<CrossServerView>(); }, nullptr,
                        attemptsNow};

const RedDotRule duel{"cross_duel", [] { return hasAttempt(state().attempts, crossTerms); }};
const RedDotRule welfare{"cross_welfare", [] { return state().welfareWaiting > 0; }};
const RedDotRule card{"interservice", {"cross_duel", "cross_welfare"}};
const RedDotRule city{"mv_cross_service", {"interservice"}};

bool hasBet() {
  return isToday(state().bet.day, user().now());
}

void openDuels() {
  openView<DuelView>(
      DuelView::Look{.title = "Resources/service_war/duel.png",
                     .background = "Resources/service_war/field.jpg",
                     .open = "cross.open",
                     .compete = "cross.compete",
                     .buy = "cross.buy_attempt",
                     .offered = [] { return state().offered; },
                     .attempts = [] { return state().attempts; },
                     .terms = crossTerms,
                     .reward = "胜利另得" + std::to_string(crossPointsForWin) + "跨服积分"});
}

}  // namespace

CrossServerView::CrossServerView()
    : HubView("Resources/service_war/title.png", "Resources/service_war/field.jpg"),
      changed_(user().onChange([this] { show(); })) {
  setName("CrossServerView");
  letWindBlow();
  show();
  load();
}

void CrossServerView::load() {
  ranking_ =
      requests().send("ranking.list", {{"name", "cross_server"}}, [this](const Reply& reply) {
        own_ = reply.get<RankRow>("own");
        show();
      });
}

void CrossServerView::show() {
  showIdentity({.emblem = "Resources/service_war/emblem.png",
                .name = user().commander().name,
                .facts = {{"今日战绩", own_ ? std::to_string(own_->score) + "分" : "", ink::kGold},
                          {"暂列名次", placeText(own_)},
                          {"跨服积分", shortNumber(amountOf(user().player(), AwardType::Item,
                                                            crossPoints(1).id, user().now()))}},
                .notice = "各区指挥官同场竞技，每天" + kHour +
                          "点按排名发放跨服积分。积分可换惠及全服的礼包。",
                .noticeTitle = "争锋规则"});
  const int waiting = state().welfareWaiting;
  showCards({{.picture = "Resources/service_war/card_duel.jpg",
              .name = "跨服对决",
              .state = "剩余" + std::to_string(attemptsNow()) + "次",
              .open = openDuels,
              .ready = attemptsNow() > 0,
              .redDot = "cross_duel"},
             {.picture = "Resources/service_war/card_ranking.jpg",
              .name = "跨服排名",
              .state = "每天" + kHour + "点结算",
              .open =
                  [] {
                    openView<RankingDialog>(RankingDialog::Look{
                        .ranking = "cross_server",
                        .title = "Resources/service_war/ranking.png",
                        .awardOf = [](int64_t place) { return crossAwardOf(tables(), place); },
                        .note = kHour + ":00按最终名次由邮件发放跨服积分"});
                  }},
             {.picture = "Resources/service_war/card_bet.jpg",
              .name = "竞猜",
              .state = hasBet() ? "已支持" + state().bet.name : "今日可支持一人",
              .open = [] { openView<CrossBetDialog>(); },
              .ready = !hasBet()},
             {.picture = "Resources/service_war/card_shop.jpg",
              .name = "跨服商店",
              .state = "礼包惠及全服",
              .open =
                  [] {
                    openView<OfferDialog>(
                        OfferDialog::Look{.shop = "cross_shop",
                                          .title = "Resources/service_war/shop.png",
                                          .hint = "礼包在仓库中使用"});
                  }},
             {.picture = "Resources/service_war/card_welfare.jpg",
              .name = "全服福利",
              .state = waiting > 0 ? std::to_string(waiting) + "份待领取" : "暂无福利",
              .open = [] { openView<Welfare>(); },
              .ready = waiting > 0,
              .redDot = "cross_welfare"}});
}

CrossBetDialog::CrossBetDialog()
    : ListDialog("Resources/service_war/bet.png", [this](int row) { return makeRow(size_t(row)); }),
      changed_(user().onChange([this] { show(); })) {
  setName("CrossBetDialog");
  show();
  load();
}

void CrossBetDialog::load() {
  loading_ =
      requests().send("ranking.list", {{"name", "cross_server"}}, [this](const Reply& reply) {
        rows_ = reply.get<std::vector<RankRow>>("rows");
        show();
      });
}

void CrossBetDialog::show() {
  foot(hasBet() ? "今日支持：" + state().bet.name + "，" + kHour + "点揭晓"
                : "支持一位指挥官，结算时名次越高奖励越多，名次上升奖励翻倍");
  showRows(rows_ ? int(rows_->size()) : 0, rows_ ? "今天还没有人出战" : "正在查看排名");
}

std::unique_ptr<Node> CrossBetDialog::makeRow(size_t number) {
  const RankRow& row = (*rows_)[number];
  auto item =
      std::make_unique<ListRow>(ListRow::Content{.icon = headPicture(row.head),
                                                 .name = row.name,
                                                 .line = levelLine(row.level, row.district),
                                                 .value = "第" + std::to_string(row.place) + "名",
                                                 .detail = std::to_string(row.score) + "分"});
  redButton(*item, "支持", [this, row] {
    const int64_t price = crossBetPrice * user().commander().level;
    const AwardLook award =
        lookOf(crossBetAward(tables(), {.place = row.place}, row.place).front());
    confirm("花费" + shortNumber(price) + "银币支持" + row.name + "？\n结算时仍为第" +
                std::to_string(row.place) + "名可得" + shortNumber(award.count) + award.name,
            [this, row] {
              request_ = requests().send(
                  "cross.bet", {{"contender", row.contender}},
                  [](const Reply&) { toast("支持成功，" + kHour + "点揭晓"); },
                  [this](Refusal why) {
                    if (why == notInRanking) load();
                  });
            });
  }).setEnabled(!hasBet(), wordsOf(betPlaced));
  return item;
}
