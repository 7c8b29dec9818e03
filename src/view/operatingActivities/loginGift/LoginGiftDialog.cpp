#include "view/operatingActivities/loginGift/LoginGiftDialog.h"

#include <algorithm>

#include "command/AwardCommand.h"
#include "command/RefusalCommand.h"
#include "engine/Sprite.h"
#include "manager/Game.h"
#include "rules/event/EventRefusals.h"
#include "rules/event/LoginGift.h"
#include "utils/AwardUtils.h"
#include "utils/TankPictures.h"
#include "view/Entrance.h"
#include "view/common/Ground.h"
#include "view/common/Rim.h"
#include "view/common/followTime.h"
#include "view/operatingActivities/EventParts.h"
#include "view/operatingActivities/loginGift/LoginGiftCell.h"
#include "view/style/Type.h"
#include "view/template/LadderRow.h"
#include "widget/ViewStack.h"

namespace {

// In the panel, whose corner is the middle of the screen.
constexpr Rect kDays{-61, -247, LoginGiftCell::size.width, 422};
constexpr Vec2 kPrize{-252, 126};
constexpr float kPrizeScale = 0.85f;  // ends before the days
constexpr TankId kMainPrize{38};
constexpr Vec2 kPrizeDay{-225, 220};
constexpr Rect kNextGift{-385, 10, 300, 36};  // above the button that claims it

const Entrance entrance{ModuleType::LoginGift, [] { openView<LoginGiftDialog>(); }};

}  // namespace

LoginGiftDialog::LoginGiftDialog()
    : BaseDialog("view/operatingActivities/loginGift/LoginGiftDialog"),
      days_(find("Panel_1"), kDays, {.size = LoginGiftCell::size}, [this](int row) {
        const Rung& rung = rungs_[size_t(row)];
        return std::make_unique<LoginGiftCell>(
            tables().of<LoginGift>("seven_login_award").at(rung.id), rung,
            [this, id = rung.id] { claim(id); });
      }) {
  addRim(find("bg_sp"));
  useCloseControl();
  closeOutside();
  auto& prize = find("Panel_1").make<Sprite>(tankPicture(kMainPrize));
  prize.setPosition(kPrize);
  prize.setScale(kPrizeScale);
  prize.setZ(-1);
  prizeDay_ = &find("Panel_1").make<Text>();
  prizeDay_->setName("prizeDay");
  prizeDay_->setStyle(type::onPicture(type::text(ink::kGold)));
  prizeDay_->setPosition(kPrizeDay);
  addGround(find("Panel_1"), {kDays.x - 4, kDays.y, kDays.width + 8, kDays.height});
  nextGift_ = &addGround(find("Panel_1"), kNextGift).make<Text>("");
  nextGift_->setName("nextGift");
  nextGift_->setStyle(type::text(ink::kCream));
  nextGift_->setPosition({kNextGift.width / 2, kNextGift.height / 2});
  nextGift_->setMaxWidth(kNextGift.width - 16);

  const std::pair<const char*, ModuleType> links[] = {{"extCardBtn", ModuleType::Recruitment},
                                                      {"rechargeBtn", ModuleType::Recharge},
                                                      {"tankFactoryBtn", ModuleType::TankFactory}};
  for (const auto& [link, module] : links) {
    find<ImageView>(link).onClick([module = module] { openModule(module); });
  }
  find<Button>("btn").onClick([this] { claim(rungs_[size_t(firstReady(rungs_))].id); });
  show();
  days_.scrollTo(firstReady(rungs_));
  following_ = followTime([this] { show(); });
}

void LoginGiftDialog::show() {
  rungs_ = rungsOf(loginGifts);
  days_.show(int(rungs_.size()));
  for (const Rung& rung : rungs_) {
    const auto& gift = tables().of<LoginGift>("seven_login_award").at(rung.id);
    const AwardEntry& award = gift.award.front();
    if (award.type != AwardType::Tank || TankId{award.id} != kMainPrize) continue;
    prizeDay_->setText(
        (rung.claimed ? "大礼已领：" : "第" + std::to_string(gift.day) + "天大礼：") +
        lookOf(award).name);
  }
  const bool all = std::ranges::all_of(rungs_, &Rung::claimed);
  find("re_icon").setVisible(all);
  find("btn").setVisible(!all);
  const auto ready = std::ranges::find_if(rungs_, &Rung::isReady);
  const bool any = ready != rungs_.end();
  find<Button>("btn").setEnabled(any, wordsOf(tooFewDays));
  const AwardList next = any ? loginGifts.awardOf(tables(), user().player(), ready->id)
                             : loginGiftOfTomorrow(tables(), user().player(), user().now());
  nextGift_->parent()->setVisible(!next.empty());
  if (!next.empty())
    nextGift_->setText((any ? "现在可领：" : "明天：") + lookOf(next.front()).name);
}

void LoginGiftDialog::claim(int day) {
  claim_ = claimAward(loginGifts, day);
}
