#include "view/legion/escort/EscortView.h"

#include <algorithm>

#include "command/RefusalCommand.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "model/ClockModel.h"
#include "model/GarageModel.h"
#include "model/LegionModel.h"
#include "model/RedDotModel.h"
#include "rules/battle/FightRecord.h"
#include "rules/data/Tables.h"
#include "rules/garage/Odds.h"
#include "utils/HeadPicture.h"
#include "utils/NumberText.h"
#include "view/Alert.h"
#include "view/Entrance.h"
#include "view/battle/showFight.h"
#include "view/common/followTime.h"
#include "view/legion/MainView.h"
#include "view/template/ListRow.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

constexpr float kRoad = 130;  // half the length of the road

class ConvoyOnRoad : public BaseItem {
 public:
  ConvoyOnRoad() : BaseItem("view/legion/Convoy") {}
};

std::string goodsPicture(int goods) {
  return "Resources/legion/goods_" + std::to_string(std::max(1, goods)) + ".png";
}

// Other goods, drawn or chosen.
class GoodsList : public ListDialog {
 public:
  explicit GoodsList(std::function<void(bool best)> load)
      : ListDialog("Resources/legion/title_escort.png", [this, load](int row) {
          const bool best = row == 1;
          const bool gains = best || mayDrawBetterGoods(tables(), user().player());
          const EscortGoods& dearest = bestGoods(tables());
          auto item = std::make_unique<ListRow>(
              best ? ListRow::Content{.icon = goodsPicture(dearest.id),
                                      .name = dearest.name,
                                      .line = "价值最高的货物"}
                   : ListRow::Content{.icon = goodsPicture(2),
                                      .name = "换一批货物",
                                      .line = gains ? "随机换成另一种，抽不到" + dearest.name
                                                    : "现在的货物已是抽得到的最好一种"});
          redButton(*item, std::to_string(best ? bestGoodsPrice : newGoodsPrice) + "钻石",
                    [this, load, best] {
                      close();
                      load(best);
                    })
              .setEnabled(gains, "现在的货物已是抽得到的最好一种");
          return item;
        }) {
    useMaterial(Material::Canvas);
    showRows(2);
  }
};

int escortsLeft() {
  return escortsADay - user().get<Escort>().sent.today(user().now());
}

const Wait arrival{[](const Player& player, Time now) {
  const auto& escort = player.get<Escort>();
  return escort.isOnRoad() && escort.arrival <= now;
}};

const Entrance entrance{ModuleType::LegionEscort,
                        [] {
                          if (inLegion(user().player())) {
                            openView<EscortView>();
                          } else {
                            toast("加入军团后才能押运");
                            openLegion();
                          }
                        },
                        nullptr, escortsLeft};
const RedDotRule waits{"legion_escort",
                       [] { return !whyNotSendConvoy(user().player(), user().now()); }};

}  // namespace

EscortView::EscortView()
    : FieldView("Resources/legion/title_escort.png", "Resources/legion/road.jpg"),
      convoy_(find("figure").make<ConvoyOnRoad>()),
      following_(followTime([this] { show(); }, [this] { drive(); })) {
  letWindBlow();
  choice(1, "打劫", [] { openView<ConvoyList>(); });
  show();
  resumed();
}

void EscortView::resumed() {
  request_ = requests().send("escort.view", {});
}

void EscortView::drive() {
  const auto& escort = user().get<Escort>();
  if (!escort.isOnRoad()) return;
  const Time left = std::max<Time>(0, escort.arrival - user().now());
  const float way = 1 - float(left) / float(escortTime);
  convoy_.find("convoy").setPosition({kRoad * (2 * way - 1), convoy_.find("convoy").position().y});
  showBar(100 * way, "还需 " + clockText(left));
}

void EscortView::show() {
  const auto& escort = user().get<Escort>();
  const int level = user().commander().level;
  const EscortGoods& goods = tables().of<EscortGoods>().at(std::max(1, escort.goods));
  showFigure("", (escort.isOnRoad() ? "押运途中：" : "待运：") + goods.name);
  convoy_.find<Sprite>("goods").setPicture(goodsPicture(escort.goods));
  if (escort.isOnRoad()) {
    showState("押运",
              {{"货物价值", shortNumber(escort.silver), ink::kGold},
               {"已被劫走", shortNumber(escort.lost), escort.lost ? ink::kRed : ink::kWhite},
               {"护卫", escort.partnerName.empty() ? "无" : escort.partnerName}});
    drive();
  } else {
    convoy_.find("convoy").setPosition({0, convoy_.find("convoy").position().y});
    showBar(0, "");
    showState("押运", {{"今日剩余", std::to_string(escortsLeft()) + "次", ink::kGreen},
                       {"货物价值", shortNumber(goods.award.front().num * level), ink::kGold},
                       {"行程", std::to_string(escortTime / 60) + "分钟"}});
  }
  std::vector<Fact> all;
  for (const EscortGoods& row : tables().of<EscortGoods>()) {
    all.push_back({row.name, shortNumber(row.award.front().num * level),
                   row.id == escort.goods ? ink::kGreen : ink::kWhite});
  }
  showTop("货物价目", all);
  hint("带上护卫更安全。每次被劫损失一成半，其余准时送到");
  const bool ready = !escort.isOnRoad() && escortsLeft() > 0;
  const std::string whyNot = wordsOf(escort.isOnRoad() ? convoyOnRoad : noEscortsLeft);
  choice(2, "换货",
         [this] {
           openView<GoodsList>([this](bool best) {
             request_ = requests().send("escort.load", {{"best", best}});
           });
         })
      .setEnabled(ready && escort.goods != bestGoods(tables()).id,
                  ready ? wordsOf(bestGoodsLoaded) : whyNot);
  auto& start = act("出发", [this] { choosePartner(); });
  start.setEnabled(ready, whyNot);
  setRedDot(start, isLit("legion_escort"));
}

void EscortView::choosePartner() {
  openView<PartnerList>([this](PlayerId partner) { start(partner); });
}

void EscortView::start(PlayerId partner) {
  request_ = requests().send("escort.start", {{"partner", partner}},
                             [](const Reply&) { toast("押运队伍出发了"); });
}

PartnerList::PartnerList(std::function<void(PlayerId)> chosen)
    : ListDialog("Resources/legion/title_escort.png", [this, chosen](int row) {
        const LegionPerson& member = members_[size_t(row)];
        auto item = std::make_unique<ListRow>(
            ListRow::Content{.icon = headPicture(member.head),
                             .name = member.name,
                             .line = std::to_string(member.level) + "级",
                             .value = "战力 " + shortNumber(member.power)});
        redButton(*item, "同行", [this, chosen, id = member.id] {
          close();
          chosen(id);
        });
        return item;
      }) {
  redButton(foot("选择一位战友护卫，双方最强的六辆战车一同迎敌"), "独自出发", [this, chosen] {
    close();
    chosen(PlayerId{});
  });
  useMaterial(Material::Canvas);
  showRows(0, "正在集合战友");
  request_ = requests().send("legion.members", {}, [this](const Reply& reply) {
    members_ = reply.get<std::vector<LegionPerson>>("members");
    std::erase_if(members_, [](auto& member) { return member.id == user().commander().id; });
    std::stable_sort(members_.begin(), members_.end(),
                     [](auto& a, auto& b) { return a.power > b.power; });
    showRows(int(members_.size()), "军团里还没有其他战友");
  });
}

ConvoyList::ConvoyList()
    : ListDialog("Resources/legion/title_convoys.png", [this](int row) {
        const Convoy& convoy = convoys_[size_t(row)];
        auto item = std::make_unique<ListRow>(ListRow::Content{
            .icon = goodsPicture(convoy.goods),
            .name = convoy.name + (convoy.legion.empty() ? "" : "（" + convoy.legion + "）"),
            .line = std::to_string(convoy.level) + "级  " +
                    (convoy.partner.empty() ? "没有护卫" : "护卫 " + convoy.partner),
            .value = "可劫 " + shortNumber(convoy.loot),
            .detail = "战力 " + shortNumber(convoy.power),
            .detailColor = colorOfOdds(convoy.odds)});
        const auto no = whyNotRob(user().player(), user().now());
        redButton(*item, "打劫",
                  [this, owner = convoy.owner, arrival = convoy.arrival, power = convoy.power] {
                    request_ = requests().send(
                        "escort.rob", {{"owner", owner}, {"arrival", arrival}, {"power", power}},
                        [](const Reply& reply) { showFight(reply); },
                        [this](Refusal why) {
                          if (why == convoyGone || why == enemyStronger) resumed();
                        });
                  })
            .setEnabled(!no, wordsOf(no));
        return item;
      }) {
  useMaterial(Material::Canvas);
  resumed();
}

void ConvoyList::resumed() {
  const int left = robberiesADay - user().get<Escort>().robberies.today(user().now());
  foot("今日还可打劫" + std::to_string(left) + "次。我方战力 " + shortNumber(formationPower()));
  showRows(int(convoys_.size()), "正在侦察");
  request_ = requests().send("escort.view", {}, [this](const Reply& reply) {
    convoys_ = reply.get<std::vector<Convoy>>("convoys");
    // The richest of those that can be beaten come first.
    std::stable_sort(convoys_.begin(), convoys_.end(), [](const Convoy& a, const Convoy& b) {
      const bool first = a.odds >= goodOdds, second = b.odds >= goodOdds;
      return std::pair(first, a.loot) > std::pair(second, b.loot);
    });
    showRows(int(convoys_.size()), "路上暂时没有别的队伍");
  });
}
