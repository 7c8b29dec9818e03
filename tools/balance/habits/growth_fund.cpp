/*
 * Buys the growth fund while gathering, as soon as whyNotBuyFund has nothing against it.
 */
#include "rules/event/GrowthFund.h"

#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

void buyFund(Life& life) {
  if (!whyNotBuyFund(life.player(), life.now())) life.request("growth_fund.buy");
}

const Habit fund{"growth fund", When::Gather, buyFund};

}  // namespace
