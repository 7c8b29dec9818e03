#include "view/campaign/AutoFightItem.h"

#include "view/common/AwardItem.h"

namespace {

constexpr size_t kSlots = 4;
constexpr float kScale = 0.82f, kIcon = 0.8f;  // fits four icons into the sweep's list

}  // namespace

AutoFightItem::AutoFightItem(int round, const AwardList& awards)
    : BaseItem("view/campaign/AutoFightItem") {
  setName("round" + std::to_string(round));
  layout().setScale(kScale);
  layout().setPosition({0, -4});
  find<Text>("titleTxt").setText("第" + std::to_string(round) + "轮扫荡");
  for (size_t i = 0; i < std::min(awards.size(), kSlots); ++i) {
    auto& item = find("item" + std::to_string(i + 1)).make<AwardItem>(awards[i]);
    item.setScale(kIcon);
    item.keepCountLarge(kIcon * kScale);
  }
}
