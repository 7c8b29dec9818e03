#include "view/operatingActivities/growthFund/ItemView.h"

#include "engine/Sprite.h"
#include "view/operatingActivities/EventParts.h"

FundItem::FundItem(const FundStep& step, const Rung& rung, std::function<void()> claim)
    : BaseItem("view/operatingActivities/growthFund/ItemView") {
  find<Sprite>("Level").setPicture("Resources/growthFund/s" + std::to_string(step.id) + ".png");
  showClaim(find<Button>("Btn_get"), find("hasGot"), rung, std::move(claim));
}
