#include "view/activity/MoreAttempts.h"

#include "command/RefusalCommand.h"
#include "manager/Game.h"
#include "view/common/BuyNumDialog.h"
#include "widget/ViewStack.h"

void useAttempt(const Attempts& attempts, const AttemptTerms& terms, const std::string& buy,
                const std::function<void()>& fight) {
  if (attempts.left(terms, user().now()) > 0) return fight();
  offerAttempt(attempts, terms, buy);
}

void offerAttempt(const Attempts& attempts, const AttemptTerms& terms, const std::string& buy) {
  const auto no = whyNotBuyAttempt(tables(), user().player(), attempts, terms, user().now());
  if (no == noAttemptForSale) return showRefusal(*no);
  openView<BuyNumDialog>(terms.price, "1次挑战机会", [buy] { requests().tell(buy); });
}
