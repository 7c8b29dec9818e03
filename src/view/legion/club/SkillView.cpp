#include "view/legion/club/SkillView.h"

#include <algorithm>

#include "manager/Game.h"
#include "model/LegionModel.h"
#include "model/RedDotModel.h"
#include "model/StrongModel.h"
#include "rules/Holdings.h"
#include "rules/data/Tables.h"
#include "utils/NumberText.h"
#include "utils/TankPictures.h"
#include "view/common/RedDot.h"
#include "widget/ViewStack.h"

namespace {

// Who has learned one is in a legion that teaches them.
const Advice skillsToRaise{ModuleType::Legion, [](Advisor& advisor) {
                             const Player& player = user().player();
                             for (const auto& [skill, level] : player.get<Membership>().skills) {
                               if (whyNotRaiseSkill(tables(), player, skill, user().now()))
                                 continue;
                               advisor.offer(
                                   {.name = "军团技能",
                                    .line = "贡献充足，可以提升军团技能",
                                    .place = [skill] { openView<SkillView>().choose(skill); }},
                                   [skill, level](Trial& trial) {
                                     trial.pay(skillPrice(tables(), skill, level));
                                     ++trial.player().edit<Membership>().skills.at(skill);
                                   });
                             }
                           }};

}  // namespace

SkillView::SkillView()
    : FigureView("Resources/legion/title_skill.png", "Resources/legion/drill.jpg"),
      changed_(user().onChange([this] { show(); })) {
  const auto& places = user().get<Garage>().formation;
  const auto tank =
      std::find_if(places.begin(), places.end(), [](TankId id) { return id != TankId{}; });
  showFigure(tankPicture(tank == places.end() ? TankId{18} : *tank), "军团技能", "强化全部战车");
  show();
}

void SkillView::choose(int skill) {
  const auto& skills = tables().of<LegionSkill>().rows();
  chosen_ = size_t(std::ranges::find(skills, skill, &LegionSkill::id) - skills.begin());
  show();
}

void SkillView::learn() {
  if (request_) return;
  const int skill = tables().of<LegionSkill>().rows()[chosen_].id;
  request_ = requests().send("legion.raise_skill", {{"skill", skill}});
}

void SkillView::show() {
  const auto& skills = tables().of<LegionSkill>().rows();
  std::vector<Slot> slots;
  for (size_t i = 0; i < skills.size(); ++i) {
    slots.push_back({"Resources/legion/skill_" + std::to_string(skills[i].id) + ".png",
                     std::to_string(skillLevelOf(user().player(), skills[i].id)) + "级", [this, i] {
                       chosen_ = i;
                       show();
                     }});
  }
  showSlots(slots);
  mark(chosen_);
  setRedDot(figure().find("redBtn/Button_1"),
            isLit("legion_skills") &&
                !whyNotRaiseSkill(tables(), user().player(), skills[chosen_].id, user().now()));

  const LegionSkill& skill = skills[chosen_];
  const int level = skillLevelOf(user().player(), skill.id);
  std::vector<Fact> facts{
      {"等级", std::to_string(level)},
      {nameOf(skill.type), "+" + amountText(skill.type, int64_t{skill.amount} * level)}};
  if (tables().of<LegionSkillLevel>().find(level + 1)) {
    facts.push_back(
        {"下一级", "+" + amountText(skill.type, int64_t{skill.amount} * (level + 1)), ink::kGreen});
    facts.push_back({});
    facts.push_back({"学习需要", ""});
    for (const AwardEntry& price : skillPrice(tables(), skill.id, level)) {
      const int64_t held = user().amount(price.type);
      facts.push_back({price.type == AwardType::Silver ? "银币" : "军团贡献",
                       shortNumber(held) + "/" + shortNumber(price.num),
                       held < price.num ? ink::kRed : ink::kWhite});
    }
  } else {
    facts.push_back({"已达最高等级", ""});
  }
  showInfo(skill.name, facts);
}
