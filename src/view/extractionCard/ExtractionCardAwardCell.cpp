#include "view/extractionCard/ExtractionCardAwardCell.h"

#include <algorithm>

#include "command/RefusalCommand.h"
#include "manager/Game.h"
#include "view/common/AwardItem.h"

namespace {

constexpr Vec2 kAwards{155.5f, 320};
constexpr float kWidth = 245, kStep = 160;

}  // namespace

ExtractionCardAwardCell::ExtractionCardAwardCell(const RecruitMilestone& milestone,
                                                 std::function<void()> claim)
    : BaseItem("view/extractionCard/ExtractionCardAwardCell"), milestone_(milestone) {
  find<Text>("Text_13").setText("火线增援" + std::to_string(milestone.times) + "次");
  const size_t count = milestone.award.size();
  const float scale = std::min(1.35f, kWidth / (kStep * float(count)));
  for (size_t i = 0; i < count; ++i) {
    auto& item = layout().make<AwardItem>(milestone.award[i], true);
    item.setScale(scale);
    item.setPosition(kAwards + Vec2{kStep * scale * (float(i) - float(count - 1) / 2), 0});
  }
  find<Button>("Button_1").onClick(std::move(claim));
  showState();
}

void ExtractionCardAwardCell::showState() {
  const auto refusal =
      whyNotClaim(tables(), user().player(), recruitMilestones, milestone_, user().now());
  find("D_12").setVisible(refusal == awardClaimed);
  find("Button_1").setVisible(refusal != awardClaimed);
  find<Button>("Button_1").setEnabled(!refusal, wordsOf(refusal));
}
