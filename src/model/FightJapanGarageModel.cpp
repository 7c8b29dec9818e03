#include "model/FightJapanGarageModel.h"

#include <algorithm>

#include "manager/Game.h"
#include "rules/modes/Expedition.h"

FightJapanGarageModel& FightJapanGarageModel::get() {
  static FightJapanGarageModel model;
  return model;
}

TankPlaces FightJapanGarageModel::team() const {
  const Player& player = user().player();
  return chosenBy_ == user().commander().id ? withoutFallen(player, places_)
                                            : expeditionTeam(player);
}

bool FightJapanGarageModel::hasLosses() const {
  const TankPlaces& fought = user().get<Expedition>().team;  // none yet in a new run
  const bool isChosen = chosenBy_ == user().commander().id;
  return team() == TankPlaces{} || (!isChosen && fought != TankPlaces{} && team() != fought);
}

void FightJapanGarageModel::fill() {
  places_ = withReserves(tables(), user().player(), team());
  chosenBy_ = user().commander().id;
}

void FightJapanGarageModel::put(size_t place, TankId tank) {
  places_ = team();
  std::ranges::replace(places_, tank, TankId{});  // a revived one is back where it stood
  places_.at(place) = tank;
  chosenBy_ = user().commander().id;
}
