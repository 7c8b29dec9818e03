#include "view/legion/basic/JoinView.h"

#include <algorithm>

#include "command/RefusalCommand.h"
#include "engine/Ticker.h"
#include "manager/Game.h"
#include "model/LegionModel.h"
#include "model/RedDotModel.h"
#include "rules/Lengths.h"
#include "rules/data/Tables.h"
#include "utils/NumberText.h"
#include "view/Alert.h"
#include "view/common/followTime.h"
#include "view/legion/MainView.h"
#include "view/legion/basic/GainList.h"
#include "widget/InputBox.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

constexpr int kBefore = 10;  // so many before the chosen one as well

bool isWaiting(LegionId id) {
  const auto& waiting = membership().applications;
  return std::find(waiting.begin(), waiting.end(), id) != waiting.end();
}

void enterCamp(BaseView& from) {
  from.close();
  openLegion();
}

}  // namespace

JoinView::JoinView()
    : RoadView("Resources/legion/title_join.png", "Resources/legion/camp.jpg", [this](int card) {
        // The list asks for its last card: there may be more behind it.
        if (size_t(card) + 1 == legions_.size() && hasMore_)
          goingOn_ = ticker().after(0, [this] { loadMore(); });
        const LegionCard& legion = legions_[size_t(card)];
        const bool full = legion.members >= int(mostMembers);
        return RoadCard::Content{
            .picture = "Resources/legion/banner_" + std::to_string(legion.emblem) + ".png",
            .number = legion.name,
            .name = std::to_string(legionLevelAt(tables(), legion.exp).id) + "级  " +
                    std::to_string(legion.members) + "人",
            .state = full                   ? "已满员"
                     : isWaiting(legion.id) ? "等待审核"
                     : legion.isOpen        ? "可直接加入"
                                            : "需要审核",
            .ready = !full && legion.isOpen};
      }) {
  changed_ = followTime([this] {
    if (views().top() != this) return;
    if (inLegion(user().player())) return enterCamp(*this);  // admitted
    // With an answer, or an application that has to wait, the cards may have changed as well.
    if (applications_ != membership().applications) load();
    refresh();
  });
  loadingOthers_ = followOthers(*this, [this] {
    const int from = std::max(0, chosen() - kBefore);
    loading_ = requests().sendQuietly("legion.list", {{"from", from}}, shown(size_t(from)));
  });
  line("加入军团，与战友并肩作战");
  blueButton(foot(), "创建军团", [] {
    if (const auto no = whyNotJoin(tables(), user().player(), user().now()))
      return showRefusal(*no);
    openView<FoundDialog>();
  });
  act("加入", [this] { join(); }).setEnabled(false, "正在查找军团");
  if (!membership().gains.empty()) {
    above(1, "领收益", [] { openView<GainList>(); }).setRedDot(true);
  }
  tell({.name = "正在查找军团"});
  load();
}

void JoinView::load() {
  applications_ = membership().applications;
  const int from = std::max(0, chosen() - kBefore);
  loading_ = requests().send("legion.list", {{"from", from}}, shown(size_t(from)));
}

void JoinView::loadMore() {
  if (loadingMore_) return;
  const size_t from = legions_.size();
  loadingMore_ = requests().sendQuietly("legion.list", {{"from", int64_t(from)}}, shown(from));
}

// In place of what was there. Legions may have moved up or down meanwhile.
void JoinView::take(size_t from, const std::vector<LegionCard>& part, bool more) {
  std::vector<LegionCard> all;
  const auto keep = [&](size_t first, size_t last) {
    for (size_t i = first; i < std::min(last, legions_.size()); ++i) {
      if (!std::ranges::count(part, legions_[i].id, &LegionCard::id)) all.push_back(legions_[i]);
    }
  };
  const size_t end = from + part.size();
  keep(0, from);
  all.insert(all.end(), part.begin(), part.end());
  if (more) keep(end, legions_.size());
  if (!more || end >= legions_.size()) hasMore_ = more;
  legions_ = std::move(all);
}

Requests::Done JoinView::shown(size_t from) {
  return [this, from](const Reply& reply) {
    const LegionId before = legions_.empty() ? LegionId{} : legions_[size_t(chosen())].id;
    take(from, reply.get<std::vector<LegionCard>>("legions"), reply.get<bool>("more"));
    if (legions_.empty()) {
      tell({.name = "还没有军团", .advice = "创建第一个军团吧"});
      act("加入", [this] { join(); }).setEnabled(false, "还没有军团，创建第一个吧");
    }
    const auto same = std::ranges::find(legions_, before, &LegionCard::id);
    if (same == legions_.end())
      showCards(int(legions_.size()));
    else
      changeCards(int(legions_.size()), int(same - legions_.begin()));
  };
}

void JoinView::showChosen() {
  const LegionCard& legion = legions_[size_t(chosen())];
  const Time mayJoin = membership().left + rejoinAfter, now = user().now();
  tell({.name = legion.name + "  第" + std::to_string(legion.place) + "名",
        .power = "司令 " + legion.leader,
        .advice = now < mayJoin   ? timeLeftText(mayJoin - now) + "后才能加入新的军团"
                  : legion.isOpen ? "无需审核，立即加入"
                                  : "申请由军官审核",
        .color = now >= mayJoin ? ink::kGreen : ink::kRed});
  const bool mayAsk = !isWaiting(legion.id) && legion.members < int(mostMembers);
  Button& ask = act(legion.isOpen ? "加入" : "申请", [this] { join(); });
  ask.setEnabled(mayAsk, isWaiting(legion.id) ? "已申请，等待军官审核" : wordsOf(legionFull));
  ask.setBright(now >= mayJoin);  // a tap tells why
  foot().find("blueBtn").find<Button>("Button_1").setBright(now >= mayJoin);
  setRedDot(ask, mayAsk && isLit("legion_join"));
}

void JoinView::resumed() {
  if (Node* gains = lookFor("above1"); gains && membership().gains.empty()) gains->remove();
  if (inLegion(user().player())) enterCamp(*this);  // has founded one
}

void JoinView::join() {
  if (request_) return;
  if (const auto no = whyNotJoin(tables(), user().player(), user().now())) return showRefusal(*no);
  const LegionCard& legion = legions_[size_t(chosen())];
  const auto apply = [this, id = legion.id] {
    request_ = legionModel().ask(
        "legion.apply", {{"legion", id}},
        [](const Reply&) {
          if (!inLegion(user().player())) toast("申请已提交，等待军团审核");
        },
        [this](Refusal) { load(); });
  };
  if (!legion.isOpen) return apply();
  confirm("加入军团“" + legion.name + "”？\n离开后" + std::to_string(rejoinAfter / hours(1)) +
              "小时内不能加入其他军团",
          apply);
}

FoundDialog::FoundDialog()
    : BaseDialog("view/legion/FoundDialog"),
      name_(addInput(
          find("input"),
          std::to_string(shortestRoleName) + "至" + std::to_string(longestRoleName) + "个字",
          int(longestRoleName))) {
  for (int emblem = 1; emblem <= legionEmblems; ++emblem) {
    find<Widget>("emblem" + std::to_string(emblem)).onClick([this, emblem] { choose(emblem); });
  }
  find<Text>("price").setText("创建需要" + std::to_string(foundingPrice) + "钻石");
  redButton(find("container"), "创建", [this] { found(); });
  choose(1);
  useFrame(1, "Resources/legion/title_found.png");
  useMaterial(Material::Canvas);
}

void FoundDialog::choose(int emblem) {
  emblem_ = emblem;
  find("chosen").setPosition(find("emblem" + std::to_string(emblem)).position());
}

void FoundDialog::found() {
  if (request_) return;
  request_ = legionModel().ask("legion.found", {{"name", name_.text()}, {"emblem", emblem_}},
                               [this](const Reply&) { close(); });
}
