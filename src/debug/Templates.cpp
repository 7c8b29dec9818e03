#include "debug/Templates.h"

#include "manager/Game.h"
#include "model/GarageModel.h"
#include "server/Ranking.h"
#include "utils/AwardUtils.h"
#include "utils/TankPictures.h"
#include "view/template/DrawView.h"
#include "view/template/FieldView.h"
#include "view/template/FigureView.h"
#include "view/template/HubView.h"
#include "view/template/LadderDialog.h"
#include "view/template/ListDialog.h"
#include "view/template/ListRow.h"
#include "view/template/OfferDialog.h"
#include "view/template/RankingDialog.h"
#include "view/template/RoadView.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

constexpr const char* kTitle = "Resources/common/title/baifang.png";

std::string battleGround(int number) {
  return "Resources/campaign/GK_" + std::to_string(number) + ".jpg";
}

const AwardList kPrizes{{500, AwardType::Diamond, 0},   {30, AwardType::OrangeIron, 0},
                        {1, AwardType::Tank, 18},       {5, AwardType::Item, 10},
                        {20, AwardType::TechBook, 0},   {3, AwardType::EquipFragment, 7},
                        {10, AwardType::Whisky, 0},     {12500, AwardType::Silver, 0},
                        {20, AwardType::PurpleIron, 0}, {1, AwardType::Equip, 1}};

const Shop sampleShop{{.name = "sample_shop", .title = ""}, [](const ShopVisit&) {
                        std::vector<Offer> offers;
                        for (const AwardEntry& award : kPrizes) {
                          offers.push_back({.id = int(offers.size()) + 1,
                                            .award = {award},
                                            .price = {{240, AwardType::Silver, 0}},
                                            .most = int(offers.size()) % 3,
                                            .renewal = Renewal::Daily});
                        }
                        offers[1].level = 50;
                        offers[2].price.push_back({20, AwardType::Diamond, 0});
                        offers[4].award.push_back(kPrizes[0]);
                        return offers;
                      }};

const Ranking sampleRanking{
    {.name = "sample",
     .competitors = {.count = 50, .lowest = 10, .highest = 80, .score = [](int level) {
                       return level * int64_t{1000};
                     }}}};

class SampleList : public ListDialog {
 public:
  SampleList() : ListDialog(kTitle, [this](int row) { return rowOf(row); }) {
    tabs({"成员", "职务", "公告"}, [this](int tab) {
      if (tab == 1)
        own(rowOf(7));
      else
        redButton(foot("升职要打赢前一位，职务越高，每日工资越多"), "领取工资",
                  [] { toast("工资"); });
      showRows(tab == 2 ? 0 : 12);
    });
    note("在线 8/23");
  }

 private:
  std::unique_ptr<Node> rowOf(int row) {
    const bool prizes = row % 3 == 1;
    auto item = std::make_unique<ListRow>(ListRow::Content{
        .icon = row % 4 == 3 ? "" : "Resources/user/icon_head_1.png",
        .name = "荒野车长利奥波德",
        .line = "72级 战力186万",
        .value = prizes ? "" : "军团长",
        .detail = prizes ? "" : "在线",
        .detailColor = ink::kGreen,
        .awards = prizes ? AwardList{kPrizes[0], kPrizes[2], kPrizes[3]} : AwardList{}});
    if (!prizes) blueButton(*item, "查看", [] {});
    redButton(*item, "挑战", [row] {
      toast(std::to_string(row));
    }).setEnabled(row != 3, "对手不在线");
    return item;
  }
};

class SampleRoad : public RoadView {
 public:
  explicit SampleRoad(int cards)
      : RoadView(kTitle, battleGround(16), [](int card) {
          return RoadCard::Content{.picture = battleGround(1 + card % 9),
                                   .number = "第" + std::to_string(card + 1) + "关",
                                   .name = "血战山谷",
                                   .state = card < 12    ? "已通关"
                                            : card == 12 ? "可挑战"
                                                         : "通过上一关开启",
                                   .ready = card == 12,
                                   .closed = card > 12};
        }) {
    line("今日剩余挑战 3次");
    note("最高通过 第12关");
    blueButton(foot(), "布阵", [] { toast("布阵"); });
    act("挑战", [this] { toast("挑战" + std::to_string(chosen() + 1)); });
    showCards(cards, std::min(cards - 1, 12));
  }
  void showChosen() override {
    tell({.name = "第" + std::to_string(chosen() + 1) + "关 血战山谷",
          .power = "敌方战力 128万",
          .advice = "我方战力 156万，胜算很大",
          .awards = {kPrizes[0], kPrizes[2]}});
  }
};

class SampleHub : public HubView {
 public:
  SampleHub() : HubView(kTitle, battleGround(12)) {
    showIdentity({.emblem = "Resources/main_city/legion_sign/legion_1.png",
                  .name = "钢铁洪流军团",
                  .progress = "12级  2160/3380",
                  .percent = 64,
                  .facts = {{"军团排名", "第7名"}, {"成员", "23/50"}, {"我的贡献", "1840"}},
                  .notice = "今晚八点军团战，请各位指挥官准时参战！"});
    blueButton(identity(), "邮件", [] { toast("邮件"); });
    redButton(identity(), "大厅", [] { toast("大厅"); });
    std::vector<HubCard::Content> cards;
    for (int i = 1; i <= 11; ++i) {
      cards.push_back({.picture = battleGround(i),
                       .name = "军团押运",
                       .state = i > 7 ? "军团25级开启" : "剩余2次",
                       .open = [] { toast("押运"); },
                       .ready = i == 1,
                       .closed = i > 7,
                       .redDot = i == 1 ? "mv_train" : nullptr});
    }
    showCards(cards);
  }
};

class SampleDraw : public DrawView {
 public:
  explicit SampleDraw(size_t prizes) : DrawView(kTitle, battleGround(5)) {
    AwardList all;
    while (all.size() < prizes) all.push_back(kPrizes[all.size() % kPrizes.size()]);
    showPrizes(all);
    if (prizes < 15) showHeadPrize("头奖", kPrizes[2], "每次必得一份奖励");
    showPurse(coinPicture(AwardType::Diamond), 9000, "今日免费 1次");
    const auto draw = [this] { runTo(3, [] { toast("寻宝"); }); };
    showActions({"寻宝1次", "20", coinPicture(AwardType::Diamond), draw},
                {"寻宝10次", "180", coinPicture(AwardType::Diamond), draw});
    showLadder("login_gift", "累计奖励");
    showTime("剩余 2天13时");
  }
};

class SampleFigure : public FigureView {
 public:
  SampleFigure() : FigureView(kTitle, "Resources/garage/garage_bg.jpg") {
    const std::string soul = itemFrame(QualityType(5));
    showSlots(
        {{soul, "3级"}, {soul, "4级"}, {soul, "5级", [this] { mark(2); }}, {}, {}, {}, {}, {}});
    showBar(64, "军魂 5/8");
    showInfo("军魂加成",
             {{"攻击", "+3600"}, {"防御", "+1800"}, {}, {"下一级", "+1500", ink::kGreen}});
    blueButton(figure(), "一键装配", [] {});
    redButton(figure(), "升级", [] {});
    mark(1);
    const auto show = [this](TankId tank) {
      showFigure(tankPicture(tank), lookOf({1, AwardType::Tank, int(tank)}).name, "战力 186万");
    };
    showTanks(allTanks(), show, [](TankId tank) { return tank == allTanks().back(); });
  }
};

class SampleField : public FieldView {
 public:
  SampleField() : FieldView(kTitle, battleGround(3)) {
    showFigure(tankPicture(TankId{50}), "世界BOSS 鼠式");
    showBar(64, "64%");
    showState("我的战况", {{"今日伤害", "862万", ink::kGold}, {"当前排名", "第12名"}});
    showTop("伤害排名", {{"1 铁拳上尉", "3120万", ink::kGold}, {"12 我", "862万", ink::kGreen}});
    hint("每天12点至22点开放\n伤害越高，排名奖励越多");
    choice(1, "鼓舞", [] { toast("鼓舞"); });
    choice(2, "奖励", [] { toast("奖励"); });
    act("出击", [] { toast("出击"); });
  }
};

}  // namespace

const std::map<std::string, std::function<void()>>& templateSamples() {
  static const std::map<std::string, std::function<void()>> all{
      {"template-list", [] { openView<SampleList>(); }},
      {"template-road", [] { openView<SampleRoad>(20); }},
      {"template-short-road", [] { openView<SampleRoad>(3); }},
      {"template-hub", [] { openView<SampleHub>(); }},
      {"template-draw", [] { openView<SampleDraw>(10); }},
      {"template-full-draw", [] { openView<SampleDraw>(20); }},
      {"template-ladder",
       [] {
         openView<LadderDialog>(
             LadderDialog::Look{.ladder = "login_gift",
                                .title = kTitle,
                                .banner = "Resources/operatingActivities/top_1.jpg",
                                .headline = "登录有礼",
                                .rule = "连续登录，奖励越来越好",
                                .condition = "累计登录%d天",
                                .own = [] {
                                  return LadderDialog::Own{"已登录", "1天"};
                                }});
       }},
      {"template-shop",
       [] {
         openView<OfferDialog>(
             OfferDialog::Look{.shop = "sample_shop", .title = kTitle, .hint = "每日0点补货"});
       }},
      {"template-ranking",
       [] {
         openView<RankingDialog>(RankingDialog::Look{.ranking = "sample",
                                                     .title = kTitle,
                                                     .awards = "seven_login_award",
                                                     .note = "22:00结算，奖励由邮件发放"});
       }},
      {"template-figure", [] { openView<SampleFigure>(); }},
      {"template-field", [] { openView<SampleField>(); }},
  };
  return all;
}
