#include "view/operatingActivities/firstPay/FirstPayDialog.h"

#include <tuple>

#include "command/AwardCommand.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/event/FirstPay.h"
#include "utils/TankPictures.h"
#include "view/Entrance.h"
#include "view/common/AwardRow.h"
#include "view/common/Ground.h"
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
  useCloseControl();
  closeOutside();
  Node& face = find("bg");
  // Brass around the picture, steel around its frame.
  for (const auto& [rim, middle, size] :
       {std::tuple{"Resources/common/frame/kuang02.png", Vec2{431, 259}, Size{872, 528}},
        std::tuple{"Resources/common/frame/kuang01.png", Vec2{422, 254}, Size{980, 602}}}) {
    auto& frame = face.make<ImageView>();
    frame.setPicture(rim);
    frame.setSlice(Rect{20, 20, 425, 351});
    frame.setPosition(middle);
    frame.setSize(size);
  }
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
}

void FirstPayDialog::act() {
  if (!isReady()) return openModule(ModuleType::Recharge);
  claim_ = claimAward(firstPayGift, gift().id, [this] { close(); });
}
