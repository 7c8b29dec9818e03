#include "rules/event/GunnerTraining.h"

#include "server/Request.h"

namespace {

Outcome fire(Request& request) {
  Player& player = request.player();
  const Time now = request.now();
  const int level = player.get<Commander>().level;
  if (level < gunnerLevel) return tooYoungForTheRange;
  const auto run = gunnerTraining.run(request.tables(), player, now);
  if (!run) return eventOver;
  auto& shots = editState<GunnerShots>(player, *run);
  if (shots.fired.today(now) >= mostShots) return noShotsLeft;
  if (const Outcome no = request.pay(AwardType::Diamond, priceOfShot(shots, now))) return no;
  shots.fired.add(now);
  auto prizes = gunnerPrizes(request.tables(), level);
  const GunnerPrize* prize = request.random().pick(prizes);
  request.grant(prize->award);
  request.answer("location", prize->location);
  return done;
}

const Feature training{{"gunner_train.fire", fire}};

}  // namespace
