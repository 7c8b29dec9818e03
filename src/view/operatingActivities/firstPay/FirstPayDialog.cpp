#include "view/operatingActivities/firstPay/FirstPayDialog.h"

#include "command/AwardCommand.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/event/FirstPay.h"
#include "utils/TankPictures.h"
#include "view/Entrance.h"
#include "view/common/AwardRow.h"
#include "view/common/Ground.h"
#include "view/common/RedDot.h"
#include "view/style/Type.h"
#include "view/template/Parts.h"
#include "widget/ViewStack.h"

namespace {

const Entrance entrance{ModuleType::FirstPay, [] { openView<FirstPayDialog>(); }};

const FirstPay& gift() {
  return tables().of<FirstPay>().rows().front();
}

bool isReady() {
  return !whyNotClaim(tables(), user().player(), firstPayGift, gift(), user().now());
}

}  // namespace

FirstPayDialog::FirstPayDialog() : BaseDialog("view/operatingActivities/firstPay/FirstPayDialog") {
  useCloseControl("closeBtn");
  closeOutside();
  Node& face = find("bg");
  face.find("tip").setZ(1);
  const AwardList& award = gift().award;
  face.make<Sprite>(tankPicture(TankId{award.front().id})).setPosition({431, 300});
  addGround(face, {0, 0, 862, 128});
  auto& awards = face.make<Node>();
  awards.setPosition({118, 64});
  awards.setScale(0.9f);
  showAwardRow(awards, award);
  auto& line = face.make<Text>("首次充值任意金额，即送下列豪礼");
  line.setStyle(type::onPicture(type::heading(ink::kGold)));
  line.setPosition({431, 480});
  find<ImageView>("getBtn").onClick([this] { act(); });
  show();
  changed_ = user().onChange([this] { show(); });
}

void FirstPayDialog::show() {
  find<Sprite>("txt").setPicture(isReady() ? "Resources/common/txt/lingqu2.png"
                                           : "Resources/common/txt/chongzhi4.png");
  setRedDot(find("getBtn"), isReady());
}

void FirstPayDialog::act() {
  if (!isReady()) return openModule(ModuleType::Recharge);
  claim_ = claimAward(firstPayGift, gift().id, [this] { close(); });
}
