#include "view/campaign/ChapterSingleView.h"

#include "manager/Game.h"
#include "rules/campaign/Campaign.h"
#include "view/campaign/ChapterHelpAlert.h"
#include "view/campaign/ChapterRewardDialog.h"
#include "view/common/RedDot.h"
#include "widget/ViewStack.h"

constexpr Vec2 kLidCorner{118, 98};  // the chest's picture has a wide margin

ChapterSingleView::ChapterSingleView(ChapterId chapter)
    : BaseItem("view/campaign/ChapterSingleView"),
      chapter_(chapter),
      map_(make<ChapterMap>(chapter)) {
  map_.setZ(-1);
  find<Sprite>("chapter").setPicture("Resources/campaign/zj" +
                                     std::to_string(static_cast<int>(chapter)) + ".png");
  // Two of the chests lie over scenes as designed, and the help button beyond the screen.
  const Vec2 corner = find("chestOnBtnNode").position();
  find("chestOffBtn").setPosition(corner);
  find("chestOpenBtn").setPosition(corner);
  find("helpBtn").setPosition(corner + Vec2{232, -5});
  find("helpBtn").setScale(0.8f);
  hangFromTop({"chapterTitleBg", "chestOnBtnNode", "chestOffBtn", "chestOpenBtn", "di01_7",
               "award_preview_0001_1", "helpBtn"});
  find("chestOnBtn").setOpacity(255);
  makeRedDot(find("chestOnBtn"), kLidCorner);
  const auto open = [chapter] { openView<ChapterRewardDialog>(chapter); };
  for (const char* chest : {"chestOffBtn", "chestOnBtn", "chestOpenBtn"}) {
    find<ImageView>(chest).onClick(open);
  }
  Node& caption = find("award_preview_0001_1");  // pressed as the chest is
  auto& touched = caption.make<Widget>();
  touched.setSize(caption.size());
  touched.onClick(open);
  find<ImageView>("helpBtn").onClick(showCampaignRules);
  showProgress();
}

void ChapterSingleView::showProgress() {
  const auto refusal = whyNotClaim(tables(), user().player(), chapterAwards,
                                   static_cast<int>(chapter_), user().now());
  find("chestOffBtn").setVisible(refusal == awardNotEarned);
  find("chestOnBtn").setVisible(!refusal);
  find("chestOpenBtn").setVisible(refusal == awardClaimed);
  map_.showProgress();
}

void ChapterSingleView::fit(Size stage) {
  layout().setSize(stage);
  layout().layOut();
  map_.fit(stage);
}
