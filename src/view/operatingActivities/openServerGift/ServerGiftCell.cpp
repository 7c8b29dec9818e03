#include "view/operatingActivities/openServerGift/ServerGiftCell.h"

#include "engine/Text.h"
#include "view/common/AwardRow.h"
#include "view/operatingActivities/EventParts.h"

namespace {

constexpr Vec2 kDay{130, 124}, kAwards{66, 55};
constexpr float kAwardScale = 0.85f;

}  // namespace

ServerGiftCell::ServerGiftCell(const ServerGift& gift, const Rung& rung,
                               std::function<void()> claim)
    : BaseItem("view/operatingActivities/openServerGift/ServerGiftCell") {
  auto& day = find("bg").make<Text>(std::to_string(gift.day));
  day.setName("day");
  day.setPosition(kDay);

  auto& awards = find("bg").make<Node>();
  awards.setPosition(kAwards);
  awards.setScale(kAwardScale);
  showAwardRow(awards, gift.award);
  showClaim(find<Button>("toReceiveBtn"), find("hasReceive"), rung, std::move(claim));
}
