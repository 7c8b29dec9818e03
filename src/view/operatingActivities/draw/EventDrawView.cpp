#include "view/operatingActivities/draw/EventDrawView.h"

#include <algorithm>

#include "command/AwardCommand.h"
#include "manager/Game.h"
#include "model/RedDotModel.h"
#include "rules/Holdings.h"
#include "utils/AwardUtils.h"
#include "view/Entrance.h"
#include "view/common/followTime.h"
#include "view/operatingActivities/EventParts.h"
#include "view/operatingActivities/EventPictures.h"
#include "view/template/RankingDialog.h"
#include "widget/ViewStack.h"

namespace {

constexpr size_t kHopes = 4, kAroundHeadPrize = 14;

const Entrance treasure{
    ModuleType::TreasureHunt, [] {
      openView<EventDrawView>(EventDrawView::Look{.event = searchTreasure,
                                                  .verb = "寻宝",
                                                  .rule = "挖掘宝藏，有机会直接挖出虎啸装备",
                                                  .ladder = "search_treasure_times",
                                                  .ranking = "search_treasure_rank"});
    }};
const Entrance souls{
    ModuleType::EarthSoul, [] {
      openView<EventDrawView>(EventDrawView::Look{.event = earthSoul,
                                                  .verb = "唤醒",
                                                  .rule = "唤醒大地之魂，次数越多，回馈越厚",
                                                  .ladder = "earth_soul_achieve",
                                                  .ranking = "earth_soul_rank"});
    }};
const Entrance vaults{
    ModuleType::HeadTreasure, [] {
      openView<EventDrawView>(EventDrawView::Look{
          .event = headTreasure, .verb = "开启", .rule = "选一座宝库开启，每次必得一件珍藏"});
    }};
const Entrance pub{ModuleType::PubDraw, [] {
                     openView<EventDrawView>(EventDrawView::Look{.event = pubDraw,
                                                                 .verb = "干杯",
                                                                 .rule = "与老兵干杯，每杯都有回礼",
                                                                 .ladder = "pub_achieve",
                                                                 .unit = "%d杯",
                                                                 .ranking = "pub_rank"});
                   }};
const Entrance enemies{
    ModuleType::BeatEnemy, [] {
      openView<EventDrawView>(EventDrawView::Look{.event = beatEnemy,
                                                  .verb = "出击",
                                                  .rule = "出击赢取积分，积分达标开启宝箱",
                                                  .ladder = "beat_enemy_chest",
                                                  .unit = "%d分",
                                                  .ranking = "beat_enemy_rank"});
    }};

template <const DrawEvent& event>
bool hasFreeDraw() {
  const Time now = user().now();
  const auto run = event.run(tables(), user().player(), now);
  return run && event.freeDraws(user().player(), *run, 1, now) > 0;
}
const RedDotRule dots[] = {{"search_treasure", hasFreeDraw<searchTreasure>},
                           {"earth_soul", hasFreeDraw<earthSoul>},
                           {"head_treasure", hasFreeDraw<headTreasure>},
                           {"pub", hasFreeDraw<pubDraw>},
                           {"beat_enemy", hasFreeDraw<beatEnemy>}};

}  // namespace

EventDrawView::EventDrawView(const Look& look)
    : DrawView(eventTitle(look.event.terms().name), eventGround(look.event.terms().name)),
      look_(look) {
  if (*look_.ladder) showLadder(look_.ladder, "累计奖励", look_.unit);
  showPool(1);
  following_ = followTime([this] { show(); });
}

void EventDrawView::showPool(int pool) {
  pool_ = pool;
  prizes_ = look_.event.prizes(tables(), pool);
  AwardList awards;
  for (const DrawPrize* prize : prizes_) awards.push_back(prize->award.front());
  showPrizes(awards);
  auto rarest = prizes_;
  std::ranges::stable_sort(rarest, {}, &DrawPrize::weight);
  if (prizes_.size() <= kAroundHeadPrize) {
    showHeadPrize("头奖", rarest.front()->award.front(), look_.rule);
  } else {
    showRule(look_.rule);
  }
  if (!*look_.ladder) {
    AwardList hopes;
    for (size_t i = 0; i < kHopes; ++i) hopes.push_back(rarest[i]->award.front());
    showHopes("稀有大奖", hopes);
  }
  std::vector<Choice> choices;
  const auto& pools = look_.event.terms().pools;
  for (int i = 1; pools.size() > 1 && i <= int(pools.size()); ++i) {
    choices.push_back({pools[size_t(i) - 1].name, i == pool, [this, i] { showPool(i); }});
  }
  if (*look_.ranking) {
    choices.push_back({"排行榜", false, [this] {
                         const char* event = look_.event.terms().name;
                         openView<RankingDialog>(
                             RankingDialog::Look{.ranking = event,
                                                 .title = eventTitle(event),
                                                 .awards = look_.ranking,
                                                 .note = "活动结束后，奖励由邮件发放"});
                       }});
  }
  showChoices(choices);
  show();
}

void EventDrawView::show() {
  showTime(timeNoteOf(look_.event));
  const Time now = user().now();
  const Player& player = user().player();
  const bool on = isOn(look_.event);
  const auto run = look_.event.run(tables(), player, now).value_or(EventRun{});
  const int free = look_.event.freeDraws(player, run, pool_, now);
  const std::string coin = coinPicture(AwardType::Diamond);
  showPurse(coin, amountOf(player, AwardType::Diamond, 0, now),
            on && free > 0 ? "今日免费 " + std::to_string(free) + "次" : "");
  const auto action = [&](int count) {
    const int64_t price = look_.event.price(player, run, pool_, count, now);
    return Action{look_.verb + std::to_string(count) + "次",
                  price > 0 ? std::to_string(price) : "免费",
                  price > 0 ? coin : "",
                  [this, count] { drawPrizes(count); },
                  price == 0,
                  on};
  };
  showActions(action(1), action(look_.event.terms().many));
}

// The marker rests on the rarest of what was drawn.
void EventDrawView::drawPrizes(int count) {
  if (request_) return;
  request_ = requests().send(
      "event.draw", {{"event", look_.event.terms().name}, {"pool", pool_}, {"count", count}},
      [this, count](const Reply& reply) {
        const auto drawn = reply.get<std::vector<int>>("drawn");
        auto best = prizes_.end();
        for (auto prize = prizes_.begin(); prize != prizes_.end(); ++prize) {
          if (std::ranges::find(drawn, (*prize)->id) == drawn.end()) continue;
          if (best == prizes_.end() || (*prize)->weight < (*best)->weight) best = prize;
        }
        AwardList all;
        ::add(all, reply.awards());
        const auto tell = [count](const AwardList& gains) {
          count > 1 ? showAwards(gains) : toastAwards(gains);
        };
        if (best == prizes_.end()) return tell(all);
        runTo(size_t(best - prizes_.begin()), showAwardsAfter(runSeconds + 0.1f, all, tell));
      });
}
