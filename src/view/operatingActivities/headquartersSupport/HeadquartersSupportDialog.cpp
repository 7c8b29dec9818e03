#include "view/operatingActivities/headquartersSupport/HeadquartersSupportDialog.h"

#include "command/AwardCommand.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "model/RedDotModel.h"
#include "rules/event/HeadquartersSupport.h"
#include "utils/NumberText.h"
#include "view/Entrance.h"
#include "view/common/AwardRow.h"
#include "view/common/Rim.h"
#include "view/common/followTime.h"
#include "view/operatingActivities/headquartersSupport/PicView.h"
#include "widget/ViewStack.h"

namespace {

constexpr Vec2 kConvoy{115, -47};

Time timeLeft() {
  return arrivalOf(user().player()) - user().now();
}

const Entrance entrance{ModuleType::HeadquartersSupport,
                        [] { openView<HeadquartersSupportDialog>(); }};
const RedDotRule waits{"headquarters_support",
                       [] { return !whyNotTakeSupport(tables(), user().player(), user().now()); }};

}  // namespace

HeadquartersSupportDialog::HeadquartersSupportDialog()
    : BaseDialog("view/operatingActivities/headquartersSupport/HeadquartersSupportDialog") {
  auto& convoy = find("container").make<PicView>();
  convoy.setPosition(kConvoy);
  convoy.setZ(-1);
  addRim(convoy.find("support_0006_1"));
  useFrame(1, "Resources/operatingActivities/title/headquarters_support.png");
  closeOutside();
  find<Button>("getBtn").onClick([this] {
    if (claim_) return;
    claim_ = requests().send("headquarters_support.claim", {},
                             [](const Reply& reply) { showAwards(reply.awards()); });
  });
  show();
  following_ = followTime([this] { show(); }, [this] { showTime(); });
}

void HeadquartersSupportDialog::show() {
  showTime();
  showAwardRow(find("itemContainer"), consignmentFor(tables(), user().commander().level).award);
}

void HeadquartersSupportDialog::showTime() {
  const Time left = timeLeft();
  find("timeTxt").setVisible(left > 0);
  find("getBtn").setVisible(left <= 0);
  find<Text>("timeTxt").setText(clockText(std::max<Time>(0, left)));
}
