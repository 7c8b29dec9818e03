#include "view/operatingActivities/loginGift/LoginGiftCell.h"

#include "command/RefusalCommand.h"
#include "engine/Text.h"
#include "rules/event/EventRefusals.h"
#include "view/common/AwardRow.h"
#include "view/operatingActivities/EventParts.h"
#include "view/style/Type.h"

LoginGiftCell::LoginGiftCell(const LoginGift& gift, const Rung& rung, std::function<void()> claim)
    : LoginGiftCell("view/operatingActivities/loginGift/LoginGiftCell", {120, 123}, gift, rung,
                    std::move(claim)) {}

LoginGiftCell::LoginGiftCell(std::string_view layout, Vec2 number, const LoginGift& gift,
                             const Rung& rung, std::function<void()> claim)
    : BaseItem(layout) {
  constexpr Vec2 kAwards{66, 56};
  constexpr float kAwardScale = 0.85f;
  auto& day = find("bg").make<Text>(std::to_string(gift.day));
  day.setName("day");
  day.setStyle(type::onPicture(type::name()));
  day.setPosition(number);

  auto& awards = find("bg").make<Node>();
  awards.setPosition(kAwards);
  awards.setScale(kAwardScale);
  showAwardRow(awards, gift.award);
  for (const auto& item : awards.find("awardRow").children()) item->find("num").setVisible(true);
  showClaim(find<Button>("toReceiveBtn"), find("hasReceive"), rung, wordsOf(tooFewDays),
            std::move(claim));
}
