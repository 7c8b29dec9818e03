#include "view/legion/MainView.h"

#include <utility>

#include "command/AwardCommand.h"
#include "command/RefusalCommand.h"
#include "manager/Game.h"
#include "model/LegionModel.h"
#include "model/RedDotModel.h"
#include "rules/data/Tables.h"
#include "rules/legion/LegionEscort.h"
#include "rules/legion/LegionWar.h"
#include "utils/NumberText.h"
#include "view/Alert.h"
#include "view/Entrance.h"
#include "view/common/HelpDialog.h"
#include "view/legion/basic/GainList.h"
#include "view/legion/basic/HallView.h"
#include "view/legion/basic/JoinView.h"
#include "view/legion/basic/PartCard.h"
#include "view/legion/basic/TextDialog.h"
#include "view/legion/boss/BossView.h"
#include "view/legion/club/ClubMenu.h"
#include "view/legion/escort/EscortView.h"
#include "view/legion/mobilize/MobilizeView.h"
#include "view/legion/war/WarView.h"
#include "view/template/OfferDialog.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

constexpr int kLegionRules = 28;  // in `module_rules`

void openShop() {
  openView<OfferDialog>(
      OfferDialog::Look{.shop = "legion_shop", .title = "Resources/legion/title_shop.png"});
}

bool applicantsWait() {
  return isOfficer(membership()) && membership().applicants > 0;
}

const Entrance legionEntrance{ModuleType::Legion, openLegion,
                              [] { return legionModel().state().card.name; }};

bool mayAnswer(const RunningMobilisation& call) {
  return legionModel().isOpen(LegionPart::Mobilisation) &&
         !whyNotAnswer(user().player(), call, user().now());
}

const RedDotRule dots[] = {
    {"legion_join",
     [] {
       return !whyNotJoin(tables(), user().player(), user().now()) &&
              membership().applications.empty();
     }},
    {"legion_gains", [] { return !membership().gains.empty(); }},
    {"legion_salary", [] { return !whyNotTakeSalary(user().player(), user().now()); }},
    {"legion_tab_3", applicantsWait},
    {"legion_hall", {"legion_tab_3"}},
    {"legion_call",
     [] { return std::ranges::any_of(legionModel().state().mobilisations, mayAnswer); }},
    {"legion_war",
     [] {
       return !whyNotEnter(user().player(), user().now()) &&
              (nextWar(user().now()).round != WarRound::Final || legionModel().state().inWarFinal);
     }},
    {"legion_boss",
     [] {
       return legionModel().isOpen(LegionPart::Boss) && legionModel().state().bossHp > 0 &&
              !whyNotFightBoss(user().player(), user().now());
     }},
    {"mv_legion",
     {"legion_join", "legion_gains", "legion_salary", "legion_hall", "legion_club", "legion_call",
      "legion_escort", "legion_war", "legion_boss"}},
};

}  // namespace

void openLegion() {
  if (inLegion(user().player()))
    openView<legion::MainView>();
  else
    openView<JoinView>();
}

void openLegionRules() {
  openHelp(kLegionRules);
}

namespace legion {

MainView::MainView()
    : HubView("Resources/legion/title_main.png", "Resources/legion/camp.jpg"),
      changed_(legionModel().onChange([this] { show(); })),
      userChanged_(user().onChange([this] {
        if (inLegion(user().player()))
          show();
        else
          leave();
      })),
      uncovered_(views().onTopChange([this] {
        if (!inLegion(user().player())) leave();
      })) {
  show();
  resumed();
}

void MainView::resumed() {
  if (!inLegion(user().player())) return leave();
  request_ = legionModel().ask("legion.view");
}

// Dismissed, or left: the legion's screens above it close as well, after a battle that still plays.
void MainView::leave() {
  if (!views().interruptible() || std::exchange(hasLeft_, true)) return;
  views().closeAbove(*this);
  close();
  const bool byChoice = user().now() - membership().left < minutes(1);
  if (!byChoice) notice("您已不在这个军团了，详情请看邮件。");
}

void MainView::show() {
  const LegionState& state = legionModel().state();
  if (state.card.id == LegionId{}) return;
  showLegion(state);
  showCards(partsOf(state));
}

void MainView::showLegion(const LegionState& state) {
  const Membership& member = membership();
  const LegionLevel& level = legionLevelAt(tables(), state.card.exp);
  const int64_t have = std::min(state.card.exp - level.expSum, level.exp);
  showIdentity(
      {.emblem = emblemPicture(state.card.emblem),
       .name = state.card.name,
       .progress =
           std::to_string(level.id) + "级  " + shortNumber(have) + "/" + shortNumber(level.exp),
       .percent = float(have * 100 / level.exp),
       .facts = {{"成员", std::to_string(state.card.members) + "/" + std::to_string(mostMembers)},
                 {"我的职务", postName(member.post), ink::kGold},
                 {"我的贡献", shortNumber(user().amount(AwardType::Contribution))}},
       .notice = state.card.announcement.empty() ? "司令还没有写公告" : state.card.announcement});
  if (isOfficer(member)) {
    blueButton(identity(), "公告", [] { writeAnnouncement(); });
  } else {
    blueButton(identity(), "说明", openLegionRules);
  }
  if (member.gains.empty()) {
    auto& salary = redButton(identity(), "领工资", [this] {
      request_ = legionModel().ask("legion.take_salary", {}, [](const Reply& reply) {
        showAwards(reply.awards());
        const int post = paidPost(membership(), user().now());
        if (post != membership().post) toast("今日曾任" + postName(post) + "，工资按该职务发放");
      });
    });
    const auto no = whyNotTakeSalary(user().player(), user().now());
    salary.setEnabled(!no, wordsOf(no));
    salary.setRedDot(!no);
  } else {
    redButton(identity(), "领收益", [] { openView<GainList>(); }).setRedDot(true);
  }
}

std::vector<HubCard::Content> MainView::partsOf(const LegionState& state) const {
  const Time now = user().now();
  std::vector<HubCard::Content> cards;
  cards.push_back({.picture = "Resources/legion/hall.jpg",
                   .name = "军团大厅",
                   .state = "第" + std::to_string(state.card.place) + "名",
                   .open = [] { openView<HallView>(); },
                   .redDot = "legion_hall"});
  cards.push_back({.picture = "Resources/legion/club.jpg",
                   .name = "军团俱乐部",
                   .state = clubTasks(),
                   .open = [] { openView<ClubMenu>(); },
                   .ready = isLit("legion_club"),
                   .redDot = "legion_club"});
  const size_t calls = state.mobilisations.size();
  cards.push_back(partCard(
      LegionPart::Mobilisation, "call", calls ? std::to_string(calls) + "个动员进行中" : "暂无动员",
      [] { openView<MobilizeView>(); }, "legion_call"));
  const auto& escort = user().get<Escort>();
  const int escorts = escortsADay - escort.sent.today(now);
  cards.push_back(partCard(
      LegionPart::Escort, "escort", escort.isOnRoad() ? "押运途中" : timesLeft(escorts),
      [] { openView<EscortView>(); }, "legion_escort"));
  const WarDate war = nextWar(now);
  const bool entered = user().get<WarEntry>().evening == war.time;
  const bool mayEnter = war.round != WarRound::Final || state.inWarFinal;
  cards.push_back(partCard(
      LegionPart::War, "war",
      nameOf(tables(), war.round) + (entered    ? " 已报名"
                                     : mayEnter ? " 报名中"
                                                : " 未入围"),
      [] { openView<WarView>(); }, "legion_war"));
  cards.push_back(partCard(
      LegionPart::Boss, "boss", state.bossHp > 0 ? "正在肆虐" : "本周已击毁",
      [] { openView<LegionBossView>(); }, "legion_boss"));
  cards.push_back({.picture = "Resources/legion/shop.jpg",
                   .name = "军团商店",
                   .state = "用战利品换物资",
                   .open = openShop});
  return cards;
}

}  // namespace legion
