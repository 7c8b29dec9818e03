#include "view/vip/VipAwardCell.h"

#include "utils/AwardUtils.h"
#include "view/common/VipNode.h"

VipAwardCell::VipAwardCell(const VipDaily& level) : BaseItem("view/vip/VipAwardCell") {
  showVipLevel(find<Sprite>("vip_icon"), level.id);
  const auto show = [&](const char* text, AwardType type) {
    int64_t amount = 0;
    for (const AwardEntry& award : level.award) {
      if (award.type == type) amount += lookOf(award).count;
    }
    find<Text>(text).setText(std::to_string(amount));
  };
  show("num1", AwardType::Silver);
  show("num2", AwardType::Diamond);
  show("num3", AwardType::ExpeditionCoin);
}
