#include "rules/Attempts.h"

#include "rules/Commander.h"
#include "rules/Holdings.h"
#include "rules/Vip.h"

std::optional<Refusal> whyNotUseAttempt(const Tables& tables, const Player& player,
                                        const Attempts& attempts, const AttemptTerms& terms,
                                        Time now) {
  if (const auto no = terms.whyNotNow(tables, player, now)) return no;
  return attempts.left(terms, now) > 0 ? std::nullopt : std::optional(noAttemptLeft);
}

std::optional<Refusal> whyNoFightAhead(const Tables& tables, const Player& player,
                                       const Attempts& attempts, const AttemptTerms& terms,
                                       Time now) {
  const auto no = whyNotUseAttempt(tables, player, attempts, terms, now);
  if (no != noAttemptLeft) return no;
  const auto more = whyNotBuyAttempt(tables, player, attempts, terms, now);
  return more == noAttemptForSale ? no : std::nullopt;
}

std::optional<Refusal> whyNotBuyAttempt(const Tables& tables, const Player& player,
                                        const Attempts& attempts, const AttemptTerms& terms,
                                        Time now) {
  if (const auto no = terms.whyNotNow(tables, player, now)) return no;
  const int most = attemptsForSale(tables, player.get<Commander>().vip, terms.free);
  if (attempts.boughtToday(terms, now) >= most) return noAttemptForSale;
  return whyNotPay(player, AwardType::Diamond, terms.price, now);
}
