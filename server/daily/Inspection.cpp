#include "rules/daily/Inspection.h"

#include "rules/Unlocks.h"
#include "server/Request.h"

namespace {

Outcome inspect(Request& request) {
  const auto troop = request.arg<size_t>("troop");
  if (troop >= troopOffers.size()) return notUnderstood;
  const Player& player = request.player();
  if (!isOpen(request.tables(), "inspection", player.get<Commander>().level)) return featureClosed;
  if (const Outcome no = whyNotInspect(player, troop, request.now())) return no;
  const TroopOffer& offer = troopOffers[troop];
  if (const Outcome no = request.pay({offer.price})) return no;
  request.player().edit<Inspection>().made[troop].add(request.now());
  request.announce(Act::InspectedTroops);
  request.grant({offer.gain});
  return done;
}

const Feature inspection{{"inspection.inspect", inspect}};

}  // namespace
