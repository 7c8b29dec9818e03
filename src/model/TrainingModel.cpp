#include "model/TrainingModel.h"

#include <algorithm>

#include "manager/Game.h"
#include "model/GarageModel.h"
#include "model/RedDotModel.h"
#include "rules/Training.h"

namespace {

bool aTankCouldTrain() {
  const auto tanks = fieldedTanks();
  return std::any_of(tanks.begin(), tanks.end(), canTrain);
}

const RedDotRule training{"mv_train", aTankCouldTrain};

}  // namespace

bool canTrain(TankId tank) {
  return !whyNotTrain(user().player(), tank, trainingOptions.front(), user().now());
}
