#include "rules/event/LuckyCat.h"

#include "server/Request.h"

namespace {

Outcome takeChance(Request& request) {
  Player& player = request.player();
  if (const Outcome no = whyNotTakeChance(request.tables(), player, request.now())) return no;
  const EventRun run = luckyCat.run(request.tables(), player, request.now()).value();
  const auto& chance =
      request.tables().of<LuckyChance>().rows()[size_t(stateOf<LuckyCat>(player, run).taken)];
  if (const Outcome no = request.pay(AwardType::Diamond, chance.price)) return no;
  constexpr int64_t lowBandOfTen = 8;  // draws of ten that pay the lowest band
  const int64_t luck = request.random().between(1, 10);
  const auto& band = chance.bands[luck <= lowBandOfTen ? 0 : size_t(luck - lowBandOfTen)];
  const int64_t gained = request.random().between(band.least, band.most);
  ++editState<LuckyCat>(player, run).taken;
  request.grant({{gained, AwardType::Diamond, 0}});
  return done;
}

const Feature cat{{"lucky_cat.take", takeChance}};

}  // namespace
