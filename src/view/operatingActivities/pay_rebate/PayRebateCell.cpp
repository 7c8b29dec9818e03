#include "view/operatingActivities/pay_rebate/PayRebateCell.h"

#include "command/RefusalCommand.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "view/common/AwardRow.h"
#include "view/operatingActivities/EventParts.h"

PayRebateCell::PayRebateCell(const AnyLadder& rebate, const Rung& rung, std::function<void()> claim)
    : BaseItem("view/operatingActivities/pay_rebate/PayRebateCell") {
  find<Text>("recharge_num").setText(rebate.titleOf(tables(), rung.id));
  auto& awards = find("bg").make<Node>();
  awards.setPosition({66, 55});
  awards.setScale(0.85f);
  showAwardRow(awards, rebate.awardOf(tables(), user().player(), rung.id));
  showClaim(find<Button>("getBtn"), find("hasReceive"), rung, wordsOf(rebate.terms().notEarned),
            std::move(claim));
}
