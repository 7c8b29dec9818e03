#include "view/legion/club/ClubMenu.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "manager/Game.h"
#include "model/LegionModel.h"
#include "model/RedDotModel.h"
#include "rules/data/Tables.h"
#include "utils/NumberText.h"
#include "view/legion/basic/PartCard.h"
#include "view/legion/club/BankView.h"
#include "view/legion/club/DiceView.h"
#include "view/legion/club/FarmView.h"
#include "view/legion/club/PartyView.h"
#include "view/legion/club/SkillView.h"
#include "widget/ViewStack.h"

namespace {

// Gifts and harvests have a small price in silver, or a large one in diamonds.
template <class Kind>
const Kind& cheapest() {
  return tables().of<Kind>().rows().front();
}

bool chestWaits() {
  const int points = legionModel().state().points;
  return std::ranges::any_of(tables().of<LegionChest>(), [points](const LegionChest& chest) {
    return !whyNotOpenChest(user().player(), chest, points, user().now());
  });
}

const RedDotRule clubDots[] = {
    {"legion_gift",
     [] { return !whyNotGive(user().player(), cheapest<LegionGift>(), user().now()); }},
    {"legion_treasury", chestWaits},
    {"legion_treasury", {"legion_gift"}},
    {"legion_farm",
     [] { return !whyNotHarvest(user().player(), cheapest<LegionHarvest>(), user().now()); }},
    {"legion_party",
     [] {
       return legionModel().isOpen(LegionPart::Party) &&
              !whyNotFeast(user().player(), legionModel().state().parties, user().now());
     }},
    {"legion_dice",
     [] {
       return legionModel().isOpen(LegionPart::Dice) && !whyNotThrow(user().player(), user().now());
     }},
    // Until the first one is learned: the legion may have risen while the player was away.
    {"legion_skills",
     [] {
       return legionModel().isOpen(LegionPart::Skills) && membership().skills.empty() &&
              std::ranges::any_of(tables().of<LegionSkill>(), [](const LegionSkill& skill) {
                return !whyNotRaiseSkill(tables(), user().player(), skill.id, user().now());
              });
     }},
    {"legion_club",
     {"legion_treasury", "legion_farm", "legion_party", "legion_skills", "legion_dice"}},
};

HubCard::Content clubCard(LegionPart part) {
  const Membership& member = membership();
  const Time now = user().now();
  switch (part) {
    case LegionPart::Treasury: {
      const int gifts = giftsADay - member.gifts.today(now);
      return partCard(
          part, "treasury", gifts == 0 && chestWaits() ? "可以开箱" : timesLeft(gifts),
          [] { openView<BankView>(); }, "legion_treasury");
    }
    case LegionPart::Farm:
      return partCard(
          part, "farm", member.harvest.today(now) ? "今日已收获" : "可以收获",
          [] { openView<FarmView>(); }, "legion_farm");
    case LegionPart::Party:
      return partCard(
          part, "party", timesLeft(partiesADay - member.parties.today(now)),
          [] { openView<PartyView>(); }, "legion_party");
    case LegionPart::Skills:
      return partCard(
          part, "skills", "强化全部战车", [] { openView<SkillView>(); }, "legion_skills");
    case LegionPart::Dice:
      return partCard(
          part, "dice_card", timesLeft(throwsLeft(user().player(), now)),
          [] { openView<DiceView>(); }, "legion_dice");
    default:
      throw std::logic_error("the club has no such part");
  }
}

}  // namespace

std::string clubTasks() {
  constexpr int mostNamed = 3;
  std::string tasks;
  int count = 0;
  for (const auto& [name, waits] : {std::pair{"捐献", isLit("legion_gift")},
                                    {"开箱", chestWaits()},
                                    {"收获", isLit("legion_farm")},
                                    {"宴会", isLit("legion_party")},
                                    {"技能", isLit("legion_skills")},
                                    {"骰子", isLit("legion_dice")}}) {
    if (waits && ++count <= mostNamed) tasks += (count > 1 ? "、" : "") + std::string(name);
  }
  if (count > mostNamed) tasks += "等";
  return count ? tasks : "暂无待办";
}

ClubMenu::ClubMenu()
    : HubView("Resources/legion/title_club.png", "Resources/legion/camp.jpg"),
      changed_(legionModel().onChange([this] { show(); })),
      userChanged_(user().onChange([this] { show(); })) {
  setName("ClubMenu");
  show();
}

void ClubMenu::show() {
  const LegionState& state = legionModel().state();
  if (state.card.id == LegionId{}) return;
  showIdentity(
      {.emblem = emblemPicture(state.card.emblem),
       .name = state.card.name,
       .facts = {{"军团等级", std::to_string(legionModel().level()) + "级"},
                 {"我的贡献", shortNumber(user().amount(AwardType::Contribution)), ink::kGold}},
       .notice = "农场收获和宴会为军团积累经验，金库捐献可得军团贡献，用来学习军团技能。",
       .noticeTitle = "俱乐部"});
  std::vector<const LegionPartRow*> parts;
  for (const LegionPartRow& row : tables().of<LegionPartRow>()) {
    if (row.clubPlace > 0) parts.push_back(&row);
  }
  std::ranges::sort(parts, {}, &LegionPartRow::clubPlace);
  std::vector<HubCard::Content> cards;
  for (const LegionPartRow* part : parts) cards.push_back(clubCard(part->id));
  showCards(std::move(cards));
}
