#include "rules/event/GunnerTraining.h"

#include "server/Request.h"

namespace {

Outcome fire(Request& request) {
  Player& player = request.player();
  const Time now = request.now();
  if (const Outcome no = whyNotFire(request.tables(), player, now)) return no;
  const EventRun run = gunnerTraining.run(request.tables(), player, now).value();
  auto& shots = editState<GunnerShots>(player, run);
  if (const Outcome no = request.pay(AwardType::Diamond, priceOfShot(shots, now))) return no;
  shots.fired.add(now);
  auto prizes = gunnerPrizes(request.tables(), player.get<Commander>().level);
  const GunnerPrize* prize = request.random().pick(prizes);
  request.grant(prize->award);
  request.answer("location", prize->location);
  return done;
}

const Feature training{{"gunner_train.fire", fire}};

}  // namespace
