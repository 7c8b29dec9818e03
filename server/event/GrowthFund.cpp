#include "rules/event/GrowthFund.h"

#include "server/Request.h"

namespace {

Outcome buy(Request& request) {
  if (const Outcome no = whyNotBuyFund(request.player(), request.now())) return no;
  if (const Outcome no = request.pay(AwardType::Diamond, fundPrice)) return no;
  request.player().edit<GrowthFund>().bought = true;
  return done;
}

const Feature fund{{"growth_fund.buy", buy}};

}  // namespace
