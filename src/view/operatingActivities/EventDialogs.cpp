// Events that are a ladder of awards or a sale and nothing else.

#include "manager/Game.h"
#include "rules/Tally.h"
#include "rules/event/RechargeEvents.h"
#include "utils/NumberText.h"
#include "view/Entrance.h"
#include "view/operatingActivities/EventPictures.h"
#include "view/template/LadderDialog.h"
#include "view/template/OfferDialog.h"
#include "widget/ViewStack.h"

namespace {

int64_t rechargedToday() {
  return tallyOf(user().player()).today(Act::Recharged, user().now()) / diamondsPerYuan;
}

const Entrance loginCombat{
    ModuleType::LoginCombat, [] {
      openView<LadderDialog>(LadderDialog::Look{.ladder = "login_combat",
                                                .title = eventTitle("login_combat"),
                                                .banner = eventBanner("login_combat"),
                                                .headline = "前线集结，登录参战",
                                                .rule = "活动期间每登录一天，领取一份参战物资",
                                                .condition = "累计登录%d天"});
    }};
const Entrance midAutumn{
    ModuleType::MidAutumn, [] {
      openView<LadderDialog>(LadderDialog::Look{.ladder = "mid_autumn",
                                                .title = eventTitle("mid_autumn"),
                                                .banner = eventBanner("mid_autumn"),
                                                .headline = "月圆军营，老兵归队",
                                                .rule = "在火线增援招募战车，累计次数换取经验乘员",
                                                .condition = "火线增援%d次"});
    }};
const Entrance payEveryday{
    ModuleType::PayEveryday, [] {
      openView<LadderDialog>(LadderDialog::Look{
          .ladder = "pay_everyday_pack",
          .title = eventTitle("pay_everyday"),
          .banner = eventBanner("pay_everyday"),
          .headline = "每日充值，天天有礼",
          .rule = "当日累计充值达到档位即可领取，次日重新计算",
          .condition = "今日充值%d元",
          .own = [] {
            return LadderDialog::Own{"今日已充", shortNumber(rechargedToday()) + "元"};
          }});
    }};

const Entrance rechargeBonus{
    ModuleType::RechargeBonus, [] {
      openView<OfferDialog>(OfferDialog::Look{.shop = "recharge_bonus",
                                              .title = eventTitle("recharge_bonus"),
                                              .hint = "活动期间充值过，即可每天抢购一件特惠",
                                              .action = "充值",
                                              .act = [] { openModule(ModuleType::Recharge); }});
    }};
const Entrance discount{
    ModuleType::DiscountSale, [] {
      openView<OfferDialog>(OfferDialog::Look{.shop = "discount",
                                              .title = eventTitle("discount"),
                                              .hint = "传奇装备五折起，活动结束即停售"});
    }};
const Entrance groupPurchase{
    ModuleType::GroupPurchase, [] {
      openView<OfferDialog>(OfferDialog::Look{.shop = "grouppurchase",
                                              .title = eventTitle("grouppurchase"),
                                              .hint = "每种礼包限购一次",
                                              .tabs = {"团购礼包", "VIP福利"}});
    }};
const Entrance limitSale{
    ModuleType::LimitSale, [] {
      openView<OfferDialog>(OfferDialog::Look{.shop = "limit_time_sale",
                                              .title = eventTitle("limit_time_sale"),
                                              .hint = "全服各300辆，每人每种限购一辆，售完即止"});
    }};

}  // namespace
