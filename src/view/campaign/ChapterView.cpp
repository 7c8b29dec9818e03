#include "view/campaign/ChapterView.h"

#include <algorithm>

#include "engine/Display.h"
#include "engine/Ticker.h"
#include "manager/Game.h"
#include "model/RedDotModel.h"
#include "rules/Campaign.h"
#include "view/Entrance.h"
#include "view/scene/MainScene.h"
#include "widget/ViewStack.h"

namespace {

constexpr float kTurnSeconds = 0.3f;

// Whether a chest stands ready somewhere along the road.
bool awardWaits() {
  const Player& player = user().player();
  const auto& progress = player.get<CampaignProgress>();
  const auto ready = [&](const auto& part) { return !whyNotClaim(tables(), player, part.id); };
  const auto& scenes = tables().of<Scene>().rows();
  const auto& chapters = tables().of<Chapter>().rows();
  return progress.cleared != CheckpointId{} && (std::any_of(scenes.begin(), scenes.end(), ready) ||
                                                std::any_of(chapters.begin(), chapters.end(), ready));
}

const RedDotRule campaignAward{"mv_campaign", awardWaits};

const Entrance campaign{ModuleType::Campaign, [] { openView<ChapterView>(); }};

}  // namespace

ChapterView::ChapterView() : BaseView("view/campaign/ChapterView") {
  find<ImageView>("toLeftArrBtn").onClick([this] { turn(-1); });
  find<ImageView>("toRightArrBtn").onClick([this] { turn(1); });
  find<ImageView>("homeBtn").onClick([] { goHome(); });
  find<Button>("closeBtn").onClick([this] { close(); });
  show(currentScene(tables(), user().get<CampaignProgress>()).chapter);
  changed_ = user().onChange([this] { page_->showProgress(); });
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
  find("toLeftArrBtn").setVisible(tables().of<Chapter>().rows().front().id != chapter);
  find("toRightArrBtn").setVisible(tables().of<Chapter>().at(chapter).next != ChapterId{});
}

void ChapterView::turn(int pages) {
  const ChapterId next{static_cast<int>(chapter_) + pages};
  if (turning_ || !tables().of<Chapter>().find(next)) return;
  ChapterSingleView& old = *page_;
  show(next);
  page_->fit(size());
  // A page is as wide as the screen, which may be wider than the stage.
  const float way = float(pages) * Display::get().screen().width;
  const auto move = [this, &old, way](float t) {
    old.setPosition({-way * easeOut(t), 0});
    page_->setPosition({way * (1 - easeOut(t)), 0});
  };
  move(0);
  turning_ = ticker().animate(kTurnSeconds, move, [this, &old] {
    old.remove();
    turning_.end();
  });
}
