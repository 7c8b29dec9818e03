/*
 * Shows the numbered templates and opens the view behind each once the commander's level allows
 * it. Numbers up to `technologyGroups` stand for groups of technologies, the higher ones for
 * armaments, and isWaiting() and open() both split them there. The objects at namespace scope tie
 * the same rules to the module's entrance, its red dots and its advice. The view itself keeps no
 * state but its subscription: show() asks isOpen() again at each change of the user.
 */
#include "view/technology/TechnologyView.h"

#include <algorithm>

#include "manager/Game.h"
#include "model/RedDotModel.h"
#include "model/StrongModel.h"
#include "model/TechnologyModel.h"
#include "rules/RedDotType.h"
#include "view/Entrance.h"
#include "view/common/RedDot.h"
#include "view/technology/TechnologyDetailNewView.h"
#include "view/technology/TechnologyDetailView.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

const Entrance entrance{ModuleType::Technology, [] { openView<TechnologyView>(); }};

// Something to activate or to research; or an armament that would be for the better.
template <int number>
bool isWaiting() {
  // The level is checked first, so a template that is still closed doesn't light its dot, whatever
  // waits in it.
  if (user().commander().level < openLevelOfTemplate(number)) return false;
  if constexpr (number <= technologyGroups) {
    // Kept in a variable because begin() and end() must come from the same list.
    const auto all = technologiesOf(number);
    return std::any_of(all.begin(), all.end(), [](auto* one) { return canImprove(*one); });
  } else {
    return isForTheBetter(armamentOf(user().player(), armamentOfTemplate(number)));
  }
}

// Each condition stands here twice, under the key of its own template and under `mv_tech`, which
// gathers the four. A further template needs both entries.
const RedDotRule rules[] = {
    {"te_temp_1", isWaiting<1>}, {"te_temp_2", isWaiting<2>}, {"te_temp_3", isWaiting<3>},
    {"te_temp_4", isWaiting<4>}, {"mv_tech", isWaiting<1>},   {"mv_tech", isWaiting<2>},
    {"mv_tech", isWaiting<3>},   {"mv_tech", isWaiting<4>},
};

// Of those of a page that can be researched now the one furthest behind, or null.
const Technology* lastTechnology(const Player& player, int group) {
  // Levels are read from the player passed in, so that during a trial the trial's own progress
  // counts and not the real player's.
  const auto levelOf = [&](const Technology& one) { return researchOf(player, one.id).level; };
  const Technology* last = nullptr;
  for (const Technology& one : tables().of<Technology>()) {
    if (one.group != group) continue;
    // A technology is left out only if both steps are refused; one that can be either activated or
    // researched stays.
    if (whyNotActivate(player, one) && whyNotResearch(player, one, user().now())) continue;
    // The strict comparison keeps the earlier row of the table when levels are equal.
    if (!last || levelOf(one) < levelOf(*last)) last = &one;
  }
  return last;
}

// With all the books, always what is furthest behind.
void research(Trial& trial, int group) {
  // The choice is made anew after each single step, since a step can use up the books or make
  // another technology the one furthest behind. The loop ends when no technology of the group can
  // take a step.
  while (const Technology* last = lastTechnology(trial.player(), group)) {
    ResearchState& state = trial.player().edit<Laboratory>().technologies[last->id];
    // Paid before the step is counted, as the price depends on the level being left. Activation,
    // at level 0, costs no books.
    if (state.level > 0) trial.pay({{researchBooks(state.level), AwardType::TechBook}});
    // The step that fills the level starts the next one with the default step count: if 10 are
    // needed and 9 are done, this one raises the level.
    if (++state.steps >= researchSteps(state.level)) state = {.level = state.level + 1};
  }
}

void adviseOnTechnology(Advisor& advisor) {
  for (int group = 1; group <= technologyGroups; ++group) {
    advisor.offer({.name = "补齐落后科技",
                   .line = "科技书先用在等级最低的科技上",
                   .place = [group] { openView<TechnologyDetailView>(group); }},
                  [group](Trial& trial) { research(trial, group); });
  }
  for (const auto kind : {ArmamentKind::Force, ArmamentKind::Precision}) {
    // Whether to offer is decided on the real player; the replacement below changes only the
    // trial's.
    if (!isForTheBetter(armamentOf(user().player(), kind))) continue;
    advisor.offer({.name = "替换武装",
                   .line = "上次武装的结果更好，可以替换",
                   .place = [kind] { openView<TechnologyDetailNewView>(kind); }},
                  [kind](Trial& trial) {
                    auto& kinds = trial.player().edit<Armaments>().kinds;
                    // Kinds count from 1 and the list from 0, hence the subtraction.
                    replaceArmament(tables(), kind, kinds[size_t(kind) - 1]);
                  });
  }
}
const Advice advice{ModuleType::Technology, adviseOnTechnology};

bool isOpen(int number) {
  return user().commander().level >= openLevelOfTemplate(number);
}

void open(int number) {
  if (!isOpen(number))
    toast("指挥官达到" + std::to_string(openLevelOfTemplate(number)) + "级后开启");
  else if (number <= technologyGroups)
    openView<TechnologyDetailView>(number);
  else
    openView<TechnologyDetailNewView>(armamentOfTemplate(number));
}

}  // namespace

TechnologyView::TechnologyView() : BaseView("view/technology/TechnologyView") {
  hangFromTop({"closeBtn"});
  find<Widget>("closeBtn").onClick([this] { close(); });
  for (int number = 1; number <= templates; ++number) {
    const std::string n = std::to_string(number);
    find<Widget>("middleWheel_none" + n).onClick([number] { open(number); });
    // Its place is beside the caption, not on it.
    const std::string key = "te_temp_" + n;
    // The offset comes from the red dot's table row, so the row must exist for each template's
    // key.
    const auto place = tables().of<RedDotType>().at(key).place;
    showRedDot(makeRedDot(find("name" + n), Vec2{float(place.x), float(place.y)}),
               [key] { return isLit(key); });
  }
  show();
  changed_ = user().onChange([this] { show(); });
}

// Runs at the start and after each change of the user, so a template opens on screen as soon as
// the level is reached.
void TechnologyView::show() {
  for (int number = 1; number <= templates; ++number) {
    const std::string n = std::to_string(number);
    const bool open = isOpen(number);
    find("middleWheel_wheel" + n).setVisible(open);
    find("middleWheel_close" + n).setVisible(!open);
    // Open templates have a caption picture each, closed ones share a single one.
    find<Sprite>("name" + n)
        .setPicture("Resources/technology/" + (open ? "openTxt" + n : "closeTxt") + ".png");
  }
}
