#include "rules/garage/Advancement.h"

#include "rules/Holdings.h"
#include "server/Request.h"

namespace {

Outcome advance(Request& request) {
  const auto id = request.arg<TankId>("tank");
  const Tables& tables = request.tables();
  if (const Outcome no = whyNotAdvance(tables, request.player(), id, request.now())) return no;

  OwnedTank& tank = request.player().edit<Garage>().tanks.at(id);
  const AdvanceLevel& next = *nextAdvance(tables, id, tank.advance);
  const AwardList price = advancePrice(tables.of<AdvancePlan>().at(id), next);
  if (const Outcome no = request.pay(price)) return no;
  tank.advance = next.id;
  request.announce(Act::AdvancedTank, 1, static_cast<int>(id));
  return done;
}

const Feature advancement{{"tank.advance", advance}};

}  // namespace
