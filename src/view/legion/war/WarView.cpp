#include "view/legion/war/WarView.h"

#include <algorithm>

#include "command/RefusalCommand.h"
#include "manager/Game.h"
#include "model/LegionModel.h"
#include "model/RedDotModel.h"
#include "rules/Ranking.h"
#include "rules/data/Tables.h"
#include "utils/HeadPicture.h"
#include "utils/NumberText.h"
#include "view/Alert.h"
#include "view/Entrance.h"
#include "view/battle/showFight.h"
#include "view/common/HelpDialog.h"
#include "view/common/followTime.h"
#include "view/legion/MainView.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

constexpr int kAwardRules = 20;  // in `module_rules`
constexpr size_t kTop = 8;
constexpr int64_t kLastPlace = 10000;  // beyond it a band has no end

const Entrance entrance{ModuleType::LegionWar,
                        [] {
                          if (inLegion(user().player())) {
                            openView<WarView>();
                          } else {
                            toast("加入军团后才能参战");
                            openLegion();
                          }
                        },
                        [] { return nameOf(tables(), nextWar(user().now()).round); }};

int64_t ownLegion() {
  return static_cast<int64_t>(membership().legion);
}

bool isOwn(const WarRow& row) {
  return row.legion == ownLegion();
}

// Who has changed legion after entering has fought for the former one.
std::string sideName(const WarState& war) {
  return war.side == ownLegion() ? "本军团" : "原军团";
}

std::string placeText(int64_t place) {
  return "第" + std::to_string(place) + "名";
}

// A legion's place on the last evening; 0 if it wasn't there.
int64_t lastPlace(const WarState& war, int64_t legion) {
  const auto row = std::ranges::find(war.last, legion, &WarRow::legion);
  return row == war.last.end() ? 0 : row - war.last.begin() + 1;
}

// Such as "6至10名".
std::string bandText(const RankBandAward& band, const std::string& unit) {
  const std::string first = std::to_string(band.first);
  if (band.last == band.first) return first + unit;
  if (band.last > kLastPlace) return first + unit + "起";
  return first + "至" + std::to_string(band.last) + unit;
}

// What the last evening's places brought, what those of the next one bring, and the streaks of any.
std::vector<ListRow::Content> awardsOf(const WarState& war) {
  const WarReport& report = war.report;
  std::vector<ListRow::Content> rows;
  const auto add = [&](WarRound round, int64_t own) {
    const std::string name = nameOf(tables(), round) + "排名奖励";
    for (const RankBandAward& band : tables().of<RankBandAward>(awardTableOf(round))) {
      const bool isOwn = band.first <= own && own <= band.last;
      rows.push_back({.name = "第" + bandText(band, "名"),
                      .line = isOwn ? name + "（" + sideName(war) + "）" : name,
                      .awards = band.award});
    }
  };
  const WarRound next = nextWar(user().now()).round;
  if (report.place) add(report.round, report.place);
  for (const RankBandAward& band : tables().of<RankBandAward>(warStreakTable)) {
    rows.push_back({.name = bandText(band, "连胜"), .line = "个人连胜奖励", .awards = band.award});
  }
  if (!report.place || next != report.round) add(next, 0);
  return rows;
}

}  // namespace

WarView::WarView()
    : FieldView("Resources/legion/title_war.png", "Resources/legion/war.jpg"),
      changed_(legionModel().onChange([this] { load(); })),
      following_(followTime([this] { show(); })),
      loadingOthers_(followOthers(*this, [this] { load(); })) {
  letWindBlow();
  choice(1, "战报", [this] { openView<ResultList>(state_); });
  choice(2, "奖励", [] { openHelp(kAwardRules); });
  show();
  load();
}

void WarView::load() {
  loading_ = requests().sendQuietly("legion_war.view", {}, [this](const Reply& reply) {
    state_ = reply.get<WarState>("war");
    show();
    if (!known_) known_ = state_.lastRound;
    if (known_ != state_.lastRound && views().top() == this) tellResult();
  });
}

void WarView::tellResult() {
  known_ = state_.lastRound;
  if (state_.last.empty()) return;
  const int64_t place = lastPlace(state_, state_.side);
  openView<Alert>(Alert::Question{.text = place ? sideName(state_) + "获得" + placeText(place)
                                                : state_.last.front().name + "夺得冠军",
                                  .yes = [this] { openView<ResultList>(state_); },
                                  .title = nameOf(tables(), state_.lastRound) + "结束",
                                  .confirm = "看战报",
                                  .cancel = "关闭"});
}

void WarView::show() {
  const Time now = user().now();
  const WarDate next = nextWar(now);
  const bool entered = user().get<WarEntry>().evening == next.time;
  const bool isFinal = next.round == WarRound::Final;
  showFigure("Resources/legion/shield_" +
                 std::to_string(std::max(1, legionModel().state().card.emblem)) + ".png",
             "军团战 " + nameOf(tables(), next.round));
  showBar(0, timeLeftText(next.time - now) + "后开战");
  std::vector<Fact> own{{"已报名战友", std::to_string(state_.entered.size()) + "人", ink::kGreen}};
  // Most legions leave an evening with the same score: they share a place.
  const auto placeOf = [&](const WarRow& row) {
    return std::to_string(std::ranges::find(state_.scores, row.score, &WarRow::score) -
                          state_.scores.begin() + 1);
  };
  if (const auto row = std::ranges::find_if(state_.scores, isOwn); row != state_.scores.end()) {
    const bool isShared = std::ranges::count(state_.scores, row->score, &WarRow::score) > 1;
    own.push_back({"本周排名", (isShared ? "并列第" : "第") + placeOf(*row) + "名"});
  }
  if (const int64_t place = lastPlace(state_, ownLegion())) {
    own.push_back({"上轮" + nameOf(tables(), state_.lastRound), placeText(place)});
  }
  for (const WarFighter& fighter : state_.entered) own.push_back({fighter.name, ""});
  showState("我的军团", own);
  std::vector<Fact> top;
  for (size_t i = 0; i < state_.scores.size(); ++i) {
    const WarRow& row = state_.scores[i];
    if (i >= kTop && !isOwn(row)) continue;
    top.push_back({placeOf(row) + " " + row.name, std::to_string(row.score),
                   isOwn(row)      ? ink::kGreen
                   : i < finalists ? ink::kGold
                                   : ink::kWhite});
  }
  if (top.empty()) top.push_back({"本周尚未开战", ""});
  showTop("本周积分", top);
  hint(isFinal && !state_.inFinal
           ? "决赛由本周积分前" + std::to_string(finalists) + "的军团参加，本军团未入围"
           : "周二初赛、周四复赛、周六决赛，" + std::to_string(warHour) + "点开战");
  auto& enter = act(entered ? "已报名" : "报名", [this] {
    request_ = requests().send("legion_war.enter", {}, [this](const Reply&) {
      toast("报名成功，奖励在开战后通过邮件送达");
      load();
    });
  });
  enter.setEnabled(!entered && (!isFinal || state_.inFinal),
                   wordsOf(entered ? alreadyEntered : notInFinal));
  setRedDot(enter, isLit("legion_war"));
}

ResultList::ResultList(WarState state)
    : ListDialog("Resources/legion/title_report.png", [this](int row) { return rowOf(row); }),
      state_(std::move(state)),
      awards_(awardsOf(state_)) {
  useMaterial(Material::Canvas);
  tabs({"战况", "勇士", "名次", "奖励"}, [this](int tab) { show(tab); });
}

// Of which evening it tells: the last one may have been fought without the own side.
std::string ResultList::headingOf(int tab) const {
  const WarReport& report = state_.report;
  const bool wasThere = lastPlace(state_, state_.side) > 0;
  if (tab == Places && !wasThere) {
    return state_.last.empty() ? "" : nameOf(tables(), state_.lastRound) + "名次";
  }
  if (!report.place) return "";
  const std::string result = nameOf(tables(), report.round) + placeText(report.place);
  if (state_.side != ownLegion()) return sideName(state_) + result;
  return wasThere ? result : "上次参战 " + result;
}

void ResultList::show(int tab) {
  tab_ = tab;
  note(headingOf(tab));
  const size_t counts[] = {state_.report.battles.size(), state_.report.fighters.size(),
                           state_.last.size(), awards_.size()};
  showRows(int(counts[tab]), "军团还没有参加过军团战");
}

std::unique_ptr<Node> ResultList::rowOf(int row) {
  const auto index = size_t(row);
  if (tab_ == Battles) {
    const WarBattle& battle = state_.report.battles[index];
    auto item = std::make_unique<ListRow>(
        ListRow::Content{.icon = emblemPicture(battle.emblem),
                         .name = "对阵 " + battle.enemy,
                         .line = "击败" + std::to_string(battle.beaten) + "人，损失" +
                                 std::to_string(battle.lost) + "人",
                         .value = battle.won ? "胜利" : "失利",
                         .detail = "第" + std::to_string(row + 1) + "场",
                         .detailColor = battle.won ? ink::kGreen : ink::kRed});
    if (!battle.fights.empty()) {
      redButton(*item, "观战",
                [this, fight = battle.fights.back()] { request_ = watchFight(fight); });
    }
    return item;
  }
  if (tab_ == Fighters) {
    const WarFighter& fighter = state_.report.fighters[index];
    return std::make_unique<ListRow>(
        ListRow::Content{.icon = headPicture(fighter.head),
                         .name = fighter.name,
                         .line = "击败" + std::to_string(fighter.beaten) + "人",
                         .value = std::to_string(fighter.streak) + "连胜"});
  }
  if (tab_ == Places) {
    const WarRow& legion = state_.last[index];
    return std::make_unique<ListRow>(ListRow::Content{
        .icon = emblemPicture(legion.emblem),
        .name = legion.name,
        .line = std::to_string(legion.wins) + "胜，击败" + std::to_string(legion.beaten) + "人",
        .value = placeText(row + 1),
        .detail = "积分+" + std::to_string(legion.score),
        .detailColor = legion.legion == state_.side ? ink::kGreen : ink::kQuiet});
  }
  return std::make_unique<ListRow>(awards_[index]);
}
