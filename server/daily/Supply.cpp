#include "rules/daily/Supply.h"

#include "server/Request.h"

namespace {

Outcome take(Request& request) {
  Player& player = request.player();
  const Time now = request.now();
  if (suppliesTaken(player, now) >= mostSupplies) return noSuppliesLeft;
  const int64_t price = supplyPrice(player, now);
  if (const Outcome no = request.pay(AwardType::Diamond, price)) return no;
  player.edit<SupplyState>().taken.add(now);

  const int level = player.get<Commander>().level;
  const int percent = request.random().pick(supplyYields, &SupplyYield::weight).percent;
  const int64_t exp = expOfSupply(level) * percent / 100;
  const int64_t silver = silverOfSupply(level) * percent / 100;
  request.credit(request.playerId(), {{silver, AwardType::Silver, 0}});
  request.answer("exp", request.gainExp(request.playerId(), exp));
  request.answer("silver", silver);
  request.answer("percent", percent);
  request.announce(Act::TookSupply);
  return done;
}

const Feature supply{{"supply.take", take}};

}  // namespace
