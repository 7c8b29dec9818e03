// Reputation for diamonds, behind its card of the battle room.
#include "manager/Game.h"
#include "utils/NumberText.h"
#include "view/Entrance.h"
#include "view/template/OfferDialog.h"
#include "widget/ViewStack.h"

namespace {

void open() {
  openView<OfferDialog>(OfferDialog::Look{.shop = "reputation",
                                          .title = "Resources/shop/title_reputation.png",
                                          .hint = "声望可在坦克工厂兑换传奇战车，每日0点补货"});
}

std::string status() {
  return "当前声望 " + shortNumber(user().amount(AwardType::Reputation));
}

const Entrance reputationEntrance{ModuleType::Reputation, open, status};

}  // namespace
