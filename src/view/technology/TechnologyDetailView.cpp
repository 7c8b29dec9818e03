/*
 * Pages through the technologies of one group and draws the one at `shown_` from its table row and
 * the player's research state. The constructor builds the widgets, picks the page to begin with
 * and subscribes show() to changes of the user, so a reply that changes the player redraws the
 * page without further calls. turn() moves `shown_` and redraws at once. The repeater on the
 * upgrade button runs improve(), which sends one request at a time and calls cheer() if the reply
 * has raised the level.
 */
#include "view/technology/TechnologyDetailView.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/Ticker.h"
#include "manager/Game.h"
#include "model/TechnologyModel.h"
#include "view/common/RedDot.h"
#include "view/style/Type.h"
#include "view/technology/TechnologyHelpDialog.h"
#include "widget/Amount.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

constexpr Size kBar{330, 24};

std::string bonusAt(const Technology& technology, int level) {
  return " +" + amountText(technology.attribute, technology.amountAt(level));
}

// The level that brings more, if the next one doesn't.
std::string laterBonus(const Technology& technology, int level) {
  // Skips the levels that bring the same as this one. With amounts 10, 10 and 12 at levels 3, 4
  // and 5, level 3 gives "5级" and the bonus of 12, while level 4 gives nothing, as its next level
  // already differs.
  int next = level + 1;
  while (technology.amountAt(next) == technology.amountAt(level)) ++next;
  return next > level + 1 ? std::to_string(next) + "级" + bonusAt(technology, next) : "";
}

}  // namespace

TechnologyDetailView::TechnologyDetailView(int group)
    : BaseView("view/technology/TechnologyDetailView"), technologies_(technologiesOf(group)) {
  freeBackground("allBg", "Resources/technology/science_bgi_0031.jpg");
  hangFromTop({"titleNode", "closeBtn"});
  find("title1").setVisible(group == 1);
  find("title2").setVisible(group == 2);

  progress_ = &find("progressContainer").make<LoadingBar>();
  progress_->setPicture("Resources/technology/progress.png");
  progress_->setSize(kBar);
  level_ = &find("lvContainer").make<Text>();
  level_->setName("level");
  level_->setStyle(type::onPicture(type::heading(ink::kGold)));
  later_ = &find("allBg").make<Text>();
  later_->setName("laterTxt");
  later_->setStyle(type::onPicture(type::small(ink::kGold)));
  later_->setAnchor({0, 0.5f});

  find("closeBtn").setSize({174, 90});  // as wide as its picture
  find<Widget>("closeBtn").onClick([this] { close(); });
  find<Widget>("leftArrBtn").onClick([this] { turn(-1); });
  find<Widget>("rightArrBtn").onClick([this] { turn(1); });
  find<Widget>("getBookBtn").onClick([] { openView<TechnologyHelpDialog>(); });
  // The condition reads `shown_` each time it is asked, so it follows the page that turn() has
  // chosen.
  showRedDot(find("upgradeBtn/redDot"), [this] { return canImprove(*technologies_[shown_]); });

  // What is furthest behind of those that wait for the player: there books bring the most.
  const auto behind = std::ranges::min_element(technologies_, {}, [](auto* technology) {
    // False sorts before true, so technologies that can be improved come first and the lowest
    // level decides among them. Of an idle one at level 2 and two improvable ones at 5 and 3, the
    // one at 3 wins.
    const int level = researchOf(user().player(), technology->id).level;
    return std::pair(!canImprove(*technology), level);
  });
  // If even the best candidate can't be improved, none can, and the view begins with the first
  // page. The group must have at least one technology, as `behind` is dereferenced here.
  if (canImprove(**behind)) shown_ = size_t(behind - technologies_.begin());
  show();
  changed_ = user().onChange([this] { show(); });
}

void TechnologyDetailView::turn(int by) {
  // The size is added first so that a step back from page 0 doesn't end below zero: with 5 pages,
  // 0 + 5 - 1 is 4, the last one.
  shown_ = (shown_ + technologies_.size() + size_t(by)) % technologies_.size();
  show();
}

void TechnologyDetailView::show() {
  const Technology& technology = *technologies_[shown_];
  const ResearchState state = researchOf(user().player(), technology.id);
  const bool locked = user().commander().level < technology.openLevel;

  find<Sprite>("technologyImg").setPicture(technology.picture());
  find("technologyImg").setOpacity(locked ? 110 : 255);
  find<Text>("nameTxt").setText(technology.name);
  find("lock").setVisible(locked);
  find<Text>("lockTxt").setText(std::to_string(technology.openLevel) + "级解锁");
  // Before activation the level is 0; the text then shows the bonus of level 1.
  const int level = std::max(1, state.level);
  auto& bonus = find<Text>("infoText");
  bonus.setText("全体战车" + std::string(nameOf(technology.attribute)) +
                bonusAt(technology, level));
  later_->setText(laterBonus(technology, level));
  // The text of `bonus` must be set before this, because its new width decides where the later
  // bonus begins.
  later_->setPosition(bonus.position() + Vec2{bonus.size().width / 2 + 16, 0});
  showAmount(find<Text>("totalTxt"), user().amount(AwardType::TechBook), "科技书总量：");
  // Just one of the two nodes is visible: `active` for an unlocked technology at level 0,
  // `research` otherwise, also while it is locked.
  find("active").setVisible(!locked && state.level == 0);
  find("research").setVisible(locked || state.level > 0);
  find<Button>("upgradeBtn").setBright(canImprove(technology));
  find("upgradeBtn/redDot").setVisible(canImprove(technology));
  showStep(state);
}

void TechnologyDetailView::showStep(const ResearchState& state) {
  const int64_t books = researchBooks(state.level);
  const int steps = researchSteps(state.level);
  level_->setText("Lv." + std::to_string(state.level));
  // Bar and text show the same share, the text in books: 3 of 10 steps at 5 books each fill 30
  // percent and read "15/50".
  progress_->setPercent(100.f * float(state.steps) / float(steps));
  find<Text>("precessTxt")
      .setText(std::to_string(state.steps * books) + "/" + std::to_string(steps * books));
  find<Text>("needNumTxt").setText("X" + std::to_string(books));
  for (const char* node : {"needNumTitle", "KJB_6_6", "needNumTxt"})
    find(node).setVisible(state.level > 0);  // the first step, its activation, is free
}

void TechnologyDetailView::improve() {
  if (request_) return;
  const Technology& technology = *technologies_[shown_];
  const int level = researchOf(user().player(), technology.id).level;
  const bool active = level > 0;
  // The level is taken before sending, so the reply can tell a new level from a mere step.
  // `technology` refers to the table's row and not to the page, so turning meanwhile doesn't
  // change which one is compared.
  request_ =
      requests().send(active ? "technology.research" : "technology.activate",
                      {{"technology", technology.id}}, [this, &technology, level](const Reply&) {
                        if (researchOf(user().player(), technology.id).level > level) cheer();
                      });
}

// A new level: its bonus swells for a moment.
void TechnologyDetailView::cheer() {
  Node& bonus = find("infoText");
  // The sine makes the scale go from 1 to 1.35 at half time and back to 1, so the text ends at its
  // own size.
  cheer_ = ticker().animate(0.35f, [&bonus](float t) {
    bonus.setScale(1 + 0.35f * std::sin(t * std::numbers::pi_v<float>));
  });
}
