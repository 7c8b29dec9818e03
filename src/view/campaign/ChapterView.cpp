#include "view/campaign/ChapterView.h"

#include <algorithm>

#include "engine/Display.h"
#include "engine/Ticker.h"
#include "manager/Game.h"
#include "rules/campaign/Campaign.h"
#include "view/Entrance.h"
#include "view/common/RedDot.h"
#include "view/scene/MainScene.h"
#include "widget/ViewStack.h"

namespace {

constexpr float kTurnSeconds = 0.3f;

// Whether an award waits in a later chapter, or in an earlier one for -1.
bool awardWaits(ChapterId here, int side) {
  const auto& chapters = tables().of<Chapter>().rows();
  return std::any_of(chapters.begin(), chapters.end(), [&](const Chapter& chapter) {
    const int way = static_cast<int>(chapter.id) - static_cast<int>(here);
    return way * side > 0 && awardWaits(tables(), user().player(), chapter, user().now());
  });
}

const Entrance campaign{ModuleType::Campaign, [] { openView<ChapterView>(); }};

}  // namespace

void leadHome(ImageView& button) {
  constexpr Size kPicture{174, 90};
  button.setAnchor({button.size().width / 2 / kPicture.width, 0.5f});  // its left edge stays
  button.setSize(kPicture);
  button.onClick([] { goHome(); });
}

ChapterView::ChapterView()
    : ChapterView(currentScene(tables(), user().get<CampaignProgress>()).chapter) {}

ChapterView::ChapterView(ChapterId chapter) : BaseView("view/campaign/ChapterView") {
  hangFromTop({"homeBtn", "closeBtn"});
  find<ImageView>("toLeftArrBtn").onClick([this] { turn(-1); });
  find<ImageView>("toRightArrBtn").onClick([this] { turn(1); });
  leadHome(find<ImageView>("homeBtn"));
  find<Button>("closeBtn").onClick([this] { close(); });
  makeRedDot(find("toLeftArrBtn"), Vec2{24, 140});
  makeRedDot(find("toRightArrBtn"), Vec2{24, 140});
  Node& target = find("guide_target_2");  // the guide's ring around it would cut the scene's name
  target.setSize({130, 156});
  target.setPosition(target.position() + Vec2{0, 13});
  show(chapter);
  changed_ = user().onChange([this] {
    page_->showProgress();
    showArrows();
  });
}

void ChapterView::fit() {
  BaseView::fit();
  find("pageViewContainer").setPosition({});  // the pages place themselves
  page_->fit(size());
}

void ChapterView::show(ChapterId chapter) {
  chapter_ = chapter;
  page_ = &find("pageViewContainer").make<ChapterSingleView>(chapter);
  page_->map().onSwipe([this](int pages) { turn(pages); });
  showArrows();
}

void ChapterView::showArrows() {
  const auto& chapters = tables().of<Chapter>().rows();
  find("toLeftArrBtn").setVisible(chapter_ != chapters.front().id);
  find("toRightArrBtn").setVisible(chapter_ != chapters.back().id);
  find("toLeftArrBtn/redDot").setVisible(awardWaits(chapter_, -1));
  find("toRightArrBtn/redDot").setVisible(awardWaits(chapter_, 1));
}

void ChapterView::turn(int pages) {
  const ChapterId next{static_cast<int>(chapter_) + pages};
  if (!tables().of<Chapter>().find(next)) return;
  if (turning_) left_->remove();  // who taps on doesn't wait for it
  left_ = page_;
  show(next);
  page_->fit(size());
  // A page is as wide as the screen, which may be wider than the stage.
  const float way = float(pages) * Display::get().screen().width;
  const auto move = [this, way](float t) {
    left_->setPosition({-way * easeOut(t), 0});
    page_->setPosition({way * (1 - easeOut(t)), 0});
  };
  move(0);
  turning_ = ticker().animate(kTurnSeconds, move, [this] {
    left_->remove();
    turning_.end();
  });
}
