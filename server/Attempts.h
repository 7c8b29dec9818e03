#pragma once

#include "rules/Attempts.h"
#include "server/Request.h"

// Sells a further attempt of a battle mode. The mode's section holds its `attempts`:
//   {"gold_bunker.buy_attempt", buyAttempt<GoldBunker, bunkerTerms>}
template <class Mode, const AttemptTerms& terms>
Outcome buyAttempt(Request& request) {
  const Player& player = request.player();
  if (const Outcome no = whyNotBuyAttempt(request.tables(), player, player.get<Mode>().attempts,
                                          terms, request.now())) {
    return no;
  }
  if (const Outcome no = request.pay(AwardType::Diamond, terms.price)) return no;
  request.player().edit<Mode>().attempts.buy(terms, request.now());
  return done;
}
