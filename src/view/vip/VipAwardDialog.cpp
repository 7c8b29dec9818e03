#include "view/vip/VipAwardDialog.h"

#include "command/AwardCommand.h"
#include "manager/Game.h"
#include "model/RedDotModel.h"
#include "view/Entrance.h"
#include "view/common/AwardRow.h"
#include "view/common/RedDot.h"
#include "view/vip/VipAwardCell.h"
#include "widget/ViewStack.h"

namespace {

constexpr Size kRow{705, 88};

const Entrance vipAwardEntrance{ModuleType::VipAward, [] { openView<VipAwardDialog>(); }};
const RedDotRule dots[] = {
    {"vip_award", [] { return awardWaits(tables(), user().player(), vipDaily, user().now()); }},
    {"vip", {"vip_gift", "vip_award"}},
};

}  // namespace

VipAwardDialog::VipAwardDialog()
    : BaseDialog("view/vip/VipAwardDialog"),
      list_(find("Sprite_8"), {0, 4, 702, 323}, {.size = kRow, .origin = {0, 7}},
            [](int row) {
              return std::make_unique<VipAwardCell>(tables().of<VipDaily>().at(row + 1));
            }),
      today_(find("Image_6").make<Node>("today")) {
  today_.setPosition({78, 64});
  today_.setScale(0.9f);
  find<Button>("closeBtn").onClick([this] { close(); });
  find<Button>("getAwardBtn").onClick([this] {
    request_ = claimAward(vipDaily, user().commander().vip);
  });
  closeOutside();
  list_.show(int(tables().of<VipDaily>().size()) - 1);
  list_.scrollTo(user().commander().vip - 1);
  changed_ = user().onChange([this] { showState(); });
  showState();
}

void VipAwardDialog::showState() {
  const int level = user().commander().vip;
  const bool ready = awardWaits(tables(), user().player(), vipDaily, user().now());
  find("vipTip").setVisible(level == 0);
  find("Text_7").setVisible(level > 0);
  find("vipLevel").setVisible(level > 0);
  find<Text>("vipLevel").setText("VIP" + std::to_string(level));
  find("getAwardBtn").setVisible(ready);
  setRedDot(find("getAwardBtn"), ready);
  find("getAwardIcon").setVisible(level > 0 && !ready);
  if (level > 0) showAwardRow(today_, tables().of<VipDaily>().at(level).award);
}
