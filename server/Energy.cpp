#include "server/Request.h"

namespace {

Outcome buy(Request& request) {
  const auto& commander = request.player().get<Commander>();
  if (const Outcome no = whyNotBuyEnergy(request.player(), request.now())) return no;
  if (const Outcome no = request.pay(AwardType::Diamond, energyPrice(commander, request.now()))) {
    return no;
  }
  request.player().edit<Commander>().energyBought.add(request.now());
  request.grant({{energyPerPurchase, AwardType::Energy, 0}});
  return done;
}

const Feature energy{{"energy.buy", buy}};

}  // namespace
