#include "view/legion/basic/JoinView.h"

#include <algorithm>

#include "command/RefusalCommand.h"
#include "engine/Ticker.h"
#include "manager/Game.h"
#include "model/LegionModel.h"
#include "rules/data/Tables.h"
#include "utils/NumberText.h"
#include "view/Alert.h"
#include "view/legion/MainView.h"
#include "view/legion/basic/GainList.h"
#include "widget/InputBox.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

constexpr float kSecondsToLoad = 30;  // until the legions are asked for anew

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
  changed_ = user().onChange([this] {
    if (views().top() != this) return;
    if (inLegion(user().player())) return enterCamp(*this);  // admitted
    // With an answer, or an application that has to wait, the cards may have changed as well.
    if (applications_ != membership().applications) load();
    refresh();
  });
  loadingOthers_ = ticker().every(kSecondsToLoad, [this] {
    if (views().top() == this) loading_ = requests().sendQuietly("legion.list", {}, shown());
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
  loading_ = requests().send("legion.list", {}, shown());
}

Requests::Done JoinView::shown() {
  return [this](const Reply& reply) {
    const LegionId before = legions_.empty() ? LegionId{} : legions_[size_t(chosen())].id;
    legions_ = reply.get<std::vector<LegionCard>>("legions");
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
  act(legion.isOpen ? "加入" : "申请", [this] { join(); })
      .setEnabled(!isWaiting(legion.id) && legion.members < int(mostMembers),
                  isWaiting(legion.id) ? "已申请，等待军官审核" : wordsOf(legionFull));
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
    : BaseDialog("view/legion/FoundDialog"), name_(addInput(find("input"), "2至12个字", 12)) {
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
