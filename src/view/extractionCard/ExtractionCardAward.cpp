#include "view/extractionCard/ExtractionCardAward.h"

#include <algorithm>

#include "command/AwardCommand.h"
#include "engine/Display.h"
#include "engine/ScrollView.h"
#include "manager/Game.h"
#include "rules/shop/Recruitment.h"
#include "view/extractionCard/ExtractionCardAwardCell.h"
#include "widget/Amount.h"

namespace {

constexpr float kBottom = 70, kMargin = 30;

}  // namespace

ExtractionCardAward::ExtractionCardAward()
    : BaseView("view/extractionCard/ExtractionCardAward"), row_(layout().make<ScrollView>()) {
  hangFromTop(
      {"CK_1_9", "Text_14", "ZJM_2_17_37", "Image_2_11", "ZJM_3_18_39", "Image_3_13", "closeBtn"});
  row_.setName("awards");
  row_.setDirection(ScrollView::Direction::Horizontal);
  row_.setBounce(true);
  for (const char* shade : {"Left", "Right"}) find(shade).setZ(1);  // over the row's ends
  float x = kMargin;
  for (const RecruitMilestone& milestone : tables().of<RecruitMilestone>()) {
    auto& cell = row_.content().make<ExtractionCardAwardCell>(
        milestone, [this, &milestone] { claim_ = claimAward(recruitMilestones, milestone.id); });
    cell.setName("award" + std::to_string(milestone.id));
    cell.setPosition({x, 0});
    x += ExtractionCardAwardCell::size.width;
  }
  row_.setSize({x + kMargin, ExtractionCardAwardCell::size.height});
  row_.setInnerSize(row_.size());
  scrolled_ = row_.onScroll([this] { showShades(); });
  find<Button>("closeBtn").onClick([this] { close(); });
  changed_ = user().onChange([this] { showState(); });
  showState();
}

// The row reaches from edge to edge of the screen, which may be wider than the stage.
void ExtractionCardAward::fit() {
  BaseView::fit();
  const Rect screen = Display::get().screen();
  row_.setPosition({screen.x, kBottom});
  row_.setSize({screen.width, row_.size().height});
  find("Left").setPosition({screen.x, find("Left").position().y});
  find("Right").setPosition({screen.x + screen.width, find("Right").position().y});
  showNextAward();
  showShades();
}

// Past those that the player has taken.
void ExtractionCardAward::showNextAward() {
  const auto& all = tables().of<RecruitMilestone>().rows();
  const auto next = std::ranges::find_if(all, [](const RecruitMilestone& milestone) {
    return whyNotClaim(tables(), user().player(), recruitMilestones, milestone, user().now()) !=
           awardClaimed;
  });
  row_.scrollTo({float(next - all.begin()) * ExtractionCardAwardCell::size.width, 0});
}

void ExtractionCardAward::showState() {
  showWhole(find<Text>("silverTxt"), user().amount(AwardType::Silver), 100);
  showWhole(find<Text>("diamondTxt"), user().amount(AwardType::Diamond), 100);
  find<Text>("Text_14").setText("火线增援：" + std::to_string(user().get<Recruitment>().lineDraws) +
                                "次");
  for (const auto& cell : row_.content().children()) {
    static_cast<ExtractionCardAwardCell&>(*cell).showState();
  }
}

// Only where the row goes on.
void ExtractionCardAward::showShades() {
  find("Left").setVisible(row_.scrolls({-1, 0}) && row_.offset().x > 1);
  find("Right").setVisible(row_.offset().x + row_.size().width < row_.innerSize().width - 1);
}
