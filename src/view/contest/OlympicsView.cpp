#include "view/contest/OlympicsView.h"

#include "manager/Game.h"
#include "model/RedDotModel.h"
#include "model/StrongModel.h"
#include "rules/Holdings.h"
#include "rules/contest/Olympics.h"
#include "utils/NumberText.h"
#include "view/Entrance.h"
#include "view/activity/MoreAttempts.h"
#include "view/contest/DuelView.h"
#include "view/template/OfferDialog.h"
#include "view/template/RankingDialog.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

std::optional<EventRun> games() {
  return olympics.run(tables(), user().player(), user().now());
}

Olympics state() {
  const auto run = games();
  return run ? stateOf<Olympics>(user().player(), *run) : Olympics{};
}

std::string untilGames() {
  const auto pause = olympicBreak.run(tables(), user().player(), user().now());
  return pause ? timeLeftText(pause->end - user().now()) : "";
}

int attemptsNow() {
  return state().attempts.left(olympicTerms, user().now());
}

const Entrance olympicsEntrance{
    ModuleType::Olympics,
    [] {
      if (user().commander().level < olympicLevel) {
        return toast("指挥官达到" + std::to_string(olympicLevel) + "级后可参赛");
      }
      openView<OlympicsView>();
    },
    [] {
      if (user().commander().level < olympicLevel) return std::to_string(olympicLevel) + "级开启";
      return games() ? std::string() : untilGames() + "后开赛";
    }};

const RedDotRule olympicsWait{"olympics",
                              [] { return games() && hasAttempt(state().attempts, olympicTerms); }};

void openShop() {
  openView<OfferDialog>(OfferDialog::Look{.shop = "olympic_shop",
                                          .title = "Resources/contest/shop.png",
                                          .hint = "军需每月1日补货，珍宝售完为止",
                                          .tabs = {"军需", "珍宝"}});
}

const Advice goods{
    ModuleType::Olympics, [](Advisor& advisor) {
      const ShopVisit visit{tables(), user().player(), user().now()};
      if (std::ranges::any_of(olympicShop.offers(visit), [&](const Offer& offer) {
            return !quote(visit, olympicShop, offer, 1).refusal;
          })) {
        advisor.suggest({.name = "角斗商店", .line = "角斗币可以兑换物资", .place = openShop}, 0);
      }
    }};

void openDuels() {
  openView<DuelView>(DuelView::Look{.title = "Resources/contest/olympics.png",
                                    .background = "Resources/contest/stadium.jpg",
                                    .open = "olympics.open",
                                    .compete = "olympics.compete",
                                    .buy = "olympics.buy_attempt",
                                    .offered = [] { return state().offered; },
                                    .attempts = [] { return state().attempts; },
                                    .terms = olympicTerms,
                                    .reward = "胜利另得" + std::to_string(coinsForWin) +
                                              "角斗币，落败得" + std::to_string(coinsForDefeat)});
}

}  // namespace

OlympicsView::OlympicsView()
    : HubView("Resources/contest/olympics.png", "Resources/contest/stadium.jpg"),
      changed_(user().onChange([this] { show(); })) {
  setName("OlympicsView");
  show();
  load();
}

void OlympicsView::load() {
  ranking_ = requests().send("ranking.list", {{"name", "olympics"}}, [this](const Reply& reply) {
    own_ = reply.get<RankRow>("own");
    show();
  });
}

void OlympicsView::show() {
  const auto run = games();
  showIdentity(
      {.emblem = "Resources/contest/olympic_emblem.png",
       .name = "军事奥运会",
       .facts = {{run ? "我的积分" : "上届积分", own_ ? std::to_string(own_->score) : "",
                  ink::kGold},
                 {run ? "暂列名次" : "上届排名", placeText(own_)},
                 {run ? "距离闭幕" : "距离开幕",
                  run ? timeLeftText(run->end - user().now()) : untilGames(), ink::kGreen}},
       .notice = run ? "每场比赛三名对手任选，对手越强积分越高。闭幕时按排名发放奖励。"
                     : "本届赛事已经闭幕，角斗商店照常营业。养精蓄锐，下届再战！",
       .noticeTitle = "比赛规则"});
  showCards({{.picture = "Resources/contest/card_duel.jpg",
              .name = "竞技赛场",
              .state = run ? "剩余" + std::to_string(attemptsNow()) + "次" : "休赛中",
              .open = openDuels,
              .ready = run && attemptsNow() > 0,
              .closed = !run,
              .redDot = "olympics"},
             {.picture = "Resources/contest/card_ranking.jpg",
              .name = "排名奖励",
              .state = run ? "闭幕时发放" : "上届已发放",
              .open =
                  [] {
                    openView<RankingDialog>(
                        RankingDialog::Look{.ranking = "olympics",
                                            .title = "Resources/contest/ranking.png",
                                            .awards = "junaohui_rank",
                                            .note = "闭幕时结算，奖励由邮件发放"});
                  }},
             {.picture = "Resources/contest/card_shop.jpg",
              .name = "角斗商店",
              .state = "角斗币 " + shortNumber(amountOf(user().player(), AwardType::Item,
                                                        gladiatorCoins(1).id, user().now())),
              .open = openShop}});
}
