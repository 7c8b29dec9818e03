#include "view/activity/MoreAttempts.h"

#include "command/RefusalCommand.h"
#include "manager/Game.h"
#include "rules/Texts.h"
#include "rules/Vip.h"
#include "view/common/BuyNumDialog.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

// Too few diamonds don't hinder an offer: the refusal leads to more.
std::optional<Refusal> whyNotOffer(const Attempts& attempts, const AttemptTerms& terms) {
  const auto no = whyNotBuyAttempt(tables(), user().player(), attempts, terms, user().now());
  return no == shortOf(AwardType::Diamond) ? std::nullopt : no;
}

std::string whyNotBuy(const Attempts& attempts, const AttemptTerms& terms) {
  const auto no = whyNotOffer(attempts, terms);
  if (no != noAttemptForSale) return wordsOf(no);
  return untilVip(hasAttempt(attempts, terms) ? noAttemptForSale : noAttemptLeft, "可加购次数",
                  [&terms](int vip) { return attemptsForSale(tables(), vip, terms.free); });
}

}  // namespace

bool mayBuyAttempt(const Attempts& attempts, const AttemptTerms& terms) {
  return !whyNotOffer(attempts, terms);
}

bool hasAttempt(const Attempts& attempts, const AttemptTerms& terms) {
  return !whyNotUseAttempt(tables(), user().player(), attempts, terms, user().now());
}

bool mayPlay(const Attempts& attempts, const AttemptTerms& terms) {
  return hasAttempt(attempts, terms) || mayBuyAttempt(attempts, terms);
}

std::string whyNotPlay(const Attempts& attempts, const AttemptTerms& terms) {
  return mayPlay(attempts, terms) ? "" : whyNotBuy(attempts, terms);
}

std::string attemptsLine(const Attempts& attempts, const AttemptTerms& terms) {
  const std::string left = "剩余挑战 " + std::to_string(attempts.left(terms, user().now())) + "次";
  return terms.hour == 0 ? "今日" + left : left + "，" + std::to_string(terms.hour) + "点恢复";
}

void useAttempt(const Attempts& attempts, const AttemptTerms& terms, const std::string& buy,
                const std::function<void()>& fight) {
  if (attempts.left(terms, user().now()) > 0) return fight();
  offerAttempt(attempts, terms, buy, [fight, screen = views().top()->life()] {
    if (screen.lock()) fight();
  });
}

void offerAttempt(const Attempts& attempts, const AttemptTerms& terms, const std::string& buy,
                  std::function<void()> then) {
  if (!mayBuyAttempt(attempts, terms)) return toast(whyNotBuy(attempts, terms));
  // It lasts no longer than the mode's day.
  const std::string until = terms.hour == 0 ? "今日" : std::to_string(terms.hour) + "点前的";
  openView<BuyNumDialog>(terms.price, until + "1次挑战机会", [buy, then = std::move(then)] {
    static PendingReply purchase;  // no screen can close before its answer
    purchase = requests().send(buy, {}, [then](const Reply&) { then(); });
  });
}

std::string untilVip(Refusal why, const std::string& may,
                     const std::function<int(int vip)>& amount) {
  const VipLevel* more = nextVipWithMore(tables(), user().commander().vip, amount);
  return wordsOf(why) + (more ? "，VIP" + std::to_string(more->id) + may : "");
}
