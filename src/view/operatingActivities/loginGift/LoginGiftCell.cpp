#include "view/operatingActivities/loginGift/LoginGiftCell.h"

#include "engine/Text.h"
#include "manager/Game.h"
#include "view/common/AwardRow.h"

namespace {

constexpr Vec2 kDay{120, 123}, kAwards{66, 57};
constexpr float kAwardScale = 0.85f;

}  // namespace

LoginGiftCell::LoginGiftCell(const LoginGift& gift, std::function<void()> claim)
    : BaseItem("view/operatingActivities/loginGift/LoginGiftCell") {
  auto& day = find("bg").make<Text>(std::to_string(gift.day));
  day.setName("day");
  day.setPosition(kDay);

  auto& awards = find("bg").make<Node>();
  awards.setPosition(kAwards);
  awards.setScale(kAwardScale);
  showAwardRow(awards, gift.award);

  const auto no = whyNotClaim(tables(), user().player(), loginGifts, gift, user().now());
  find("hasReceive").setVisible(no == awardClaimed);
  auto& button = find<Button>("toReceiveBtn");
  button.setVisible(no != awardClaimed);
  button.setEnabled(!no);
  button.onClick(std::move(claim));
}
