#include "view/legion/MainView.h"

#include "command/AwardCommand.h"
#include "manager/Game.h"
#include "model/LegionModel.h"
#include "model/RedDotModel.h"
#include "rules/data/Tables.h"
#include "rules/legion/LegionEscort.h"
#include "rules/legion/LegionWar.h"
#include "utils/NumberText.h"
#include "view/Entrance.h"
#include "view/common/HelpDialog.h"
#include "view/legion/basic/GainList.h"
#include "view/legion/basic/HallView.h"
#include "view/legion/basic/JoinView.h"
#include "view/legion/basic/TextDialog.h"
#include "view/legion/boss/BossView.h"
#include "view/legion/club/BankView.h"
#include "view/legion/club/DiceView.h"
#include "view/legion/club/FarmView.h"
#include "view/legion/club/PartyView.h"
#include "view/legion/club/SkillView.h"
#include "view/legion/escort/EscortView.h"
#include "view/legion/mobilize/MobilizeView.h"
#include "view/legion/war/WarView.h"
#include "view/template/OfferDialog.h"
#include "widget/ViewStack.h"

namespace {

constexpr int kLegionRules = 28;  // in `module_rules`

void openShop() {
  openView<OfferDialog>(
      OfferDialog::Look{.shop = "legion_shop", .title = "Resources/legion/title_shop.png"});
}

std::string left(int count) {
  return count > 0 ? "剩余" + std::to_string(count) + "次" : "今日已完成";
}

HubCard::Content card(LegionPart part, const char* picture, std::string state, bool ready,
                      std::function<void()> open) {
  HubCard::Content card{.picture = std::string("Resources/legion/") + picture + ".jpg",
                        .name = tables().of<LegionPartRow>().at(part).name,
                        .state = std::move(state),
                        .open = std::move(open),
                        .ready = ready};
  if (!legionModel().isOpen(part)) {
    card.closed = true;
    card.ready = false;
    card.state = legionModel().whenOpen(part);
  } else if (ready) {
    card.dot = [] { return true; };
  }
  return card;
}

bool applicantsWait() {
  return isOfficer(membership()) && membership().applicants > 0;
}

const Entrance legionEntrance{ModuleType::Legion, openLegion,
                              [] { return legionModel().state().card.name; }};
const RedDotRule legionDot{"mv_legion",
                           [] { return legionCalls(tables(), user().player(), user().now()); }};
const RedDotRule hallDot{"legion_hall", applicantsWait};
const RedDotRule reviewDot{"legion_tab_3", applicantsWait};

}  // namespace

void openLegion() {
  if (inLegion(user().player()))
    openView<legion::MainView>();
  else
    openView<JoinView>();
}

namespace legion {

MainView::MainView()
    : HubView("Resources/legion/title_main.png", "Resources/legion/camp.jpg"),
      changed_(legionModel().onChange([this] { show(); })),
      userChanged_(user().onChange([this] {
        if (!inLegion(user().player())) return close();  // dismissed, or left
        show();
      })) {
  show();
  resumed();
}

void MainView::resumed() {
  request_ = legionModel().ask("legion.view");
}

void MainView::show() {
  const LegionState& state = legionModel().state();
  if (state.card.id == LegionId{}) return;
  showLegion(state);
  showCards(partsOf(state));
}

void MainView::showLegion(const LegionState& state) {
  const Membership& member = membership();
  const Time now = user().now();
  const LegionLevel& level = legionLevelAt(tables(), state.card.exp);
  const int64_t have = state.card.exp - level.expSum;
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
    blueButton(identity(), "说明", [] { openHelp(kLegionRules); });
  }
  if (member.gains.empty()) {
    redButton(identity(), "领工资", [this] {
      request_ = legionModel().ask("legion.take_salary", {},
                                   [](const Reply& reply) { showAwards(reply.awards()); });
    }).setEnabled(!whyNotTakeSalary(user().player(), now));
  } else {
    redButton(identity(), "领收益", [] { openView<GainList>(); });
  }
}

std::vector<HubCard::Content> MainView::partsOf(const LegionState& state) const {
  const Membership& member = membership();
  const Time now = user().now();
  std::vector<HubCard::Content> cards;
  cards.push_back({.picture = "Resources/legion/hall.jpg",
                   .name = "军团大厅",
                   .state = "第" + std::to_string(state.card.place) + "名",
                   .open = [] { openView<HallView>(); },
                   .dot = [] { return isLit("legion_hall"); }});
  const int gifts = giftsADay - member.gifts.today(now);
  cards.push_back(
      card(LegionPart::Treasury, "treasury", left(gifts), gifts > 0, [] { openView<BankView>(); }));
  const bool ripe = !member.harvest.today(now);
  cards.push_back(card(LegionPart::Farm, "farm", ripe ? "可以收获" : "今日已收获", ripe,
                       [] { openView<FarmView>(); }));
  const int parties = partiesADay - member.parties.today(now);
  cards.push_back(
      card(LegionPart::Party, "party", left(parties), parties > 0, [] { openView<PartyView>(); }));
  cards.push_back(
      card(LegionPart::Skills, "skills", "强化全部战车", false, [] { openView<SkillView>(); }));
  const int throws = throwsLeft(user().player(), now);
  cards.push_back(
      card(LegionPart::Dice, "dice_card", left(throws), throws > 0, [] { openView<DiceView>(); }));
  cards.push_back(card(LegionPart::Mobilisation, "call",
                       std::to_string(state.mobilisations.size()) + "个动员进行中", false,
                       [] { openView<MobilizeView>(); }));
  const auto& escort = user().get<Escort>();
  const int escorts = escortsADay - escort.sent.today(now);
  cards.push_back(card(LegionPart::Escort, "escort", escort.isOnRoad() ? "押运途中" : left(escorts),
                       !escort.isOnRoad() && escorts > 0, [] { openView<EscortView>(); }));
  const WarDate war = nextWar(now);
  const bool entered = user().get<WarEntry>().evening == war.time;
  cards.push_back(card(LegionPart::War, "war",
                       nameOf(tables(), war.round) + (entered ? " 已报名" : " 报名中"),
                       !entered && war.round != WarRound::Final, [] { openView<WarView>(); }));
  cards.push_back(card(LegionPart::Boss, "boss", state.bossHp > 0 ? "正在肆虐" : "本周已击毁",
                       state.bossHp > 0 && !whyNotFightBoss(user().player(), now),
                       [] { openView<LegionBossView>(); }));
  cards.push_back({.picture = "Resources/legion/shop.jpg",
                   .name = "军团商店",
                   .state = "用战利品换物资",
                   .open = openShop});
  return cards;
}

}  // namespace legion
