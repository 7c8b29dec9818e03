#include "view/operatingActivities/growthFund/ItemView.h"

#include "engine/Sprite.h"
#include "manager/Game.h"
#include "view/operatingActivities/EventParts.h"

FundItem::FundItem(const FundStep& step, const Rung& rung, std::function<void()> claim)
    : BaseItem("view/operatingActivities/growthFund/ItemView") {
  find<Sprite>("Level").setPicture("Resources/growthFund/s" + std::to_string(step.id) + ".png");
  const std::string whyNot = user().get<GrowthFund>().bought
                                 ? "指挥官" + std::to_string(step.level) + "级可领取"
                                 : "购买成长基金后可领取";
  showClaim(find<Button>("Btn_get"), find("hasGot"), rung, whyNot, std::move(claim));
}
