#include "view/operatingActivities/loginGift/LoginGiftDialog.h"

#include <algorithm>

#include "command/AwardCommand.h"
#include "engine/Sprite.h"
#include "manager/Game.h"
#include "rules/LoginGift.h"
#include "utils/TankPictures.h"
#include "view/Entrance.h"
#include "view/operatingActivities/loginGift/LoginGiftCell.h"
#include "widget/ViewStack.h"

namespace {

// In the panel, whose corner is the middle of the screen.
constexpr Rect kDays{-61, -247, LoginGiftCell::size.width, 422};
constexpr Vec2 kPrize{-240, 130};
constexpr TankId kMainPrize{38};

const Entrance entrance{ModuleType::LoginGift, [] { openView<LoginGiftDialog>(); }};

const std::vector<LoginGift>& gifts() {
  return tables().of<LoginGift>().rows();
}

// The first day whose award waits, or null.
const LoginGift* nextGift() {
  const auto gift = std::find_if(gifts().begin(), gifts().end(), [](const LoginGift& gift) {
    return !whyNotClaim(tables(), user().player(), loginGifts, gift, user().now());
  });
  return gift == gifts().end() ? nullptr : &*gift;
}

}  // namespace

LoginGiftDialog::LoginGiftDialog()
    : BaseDialog("view/operatingActivities/loginGift/LoginGiftDialog"),
      days_(find("Panel_1"), kDays, {.size = LoginGiftCell::size},
            [this](int row) {
              const LoginGift& gift = gifts()[row];
              return std::make_unique<LoginGiftCell>(gift, [this, &gift] { claim(gift.id); });
            }),
      changed_(user().onChange([this] { showState(); })) {
  useCloseControl();
  closeOutside();
  auto& prize = find("Panel_1").make<Sprite>(tankPicture(kMainPrize));
  prize.setPosition(kPrize);
  prize.setZ(-1);

  const std::pair<const char*, ModuleType> links[] = {{"extCardBtn", ModuleType::Recruitment},
                                                      {"rechargeBtn", ModuleType::Recharge},
                                                      {"tankFactoryBtn", ModuleType::TankFactory}};
  for (const auto& [link, module] : links) {
    find<ImageView>(link).onClick([module = module] { openModule(module); });
  }
  find<Button>("btn").onClick([this] {
    if (const LoginGift* gift = nextGift()) claim(gift->id);
  });
  showState();
  if (const LoginGift* gift = nextGift()) days_.scrollTo(gift->day - 1);
}

void LoginGiftDialog::showState() {
  days_.show(static_cast<int>(gifts().size()));
  const bool all = std::all_of(gifts().begin(), gifts().end(), [](const LoginGift& gift) {
    return whyNotClaim(tables(), user().player(), loginGifts, gift, user().now()) == awardClaimed;
  });
  find("re_icon").setVisible(all);
  find("btn").setVisible(!all);
  find<Button>("btn").setEnabled(nextGift() != nullptr);
}

void LoginGiftDialog::claim(int day) {
  claim_ = claimAward(loginGifts, day);
}
