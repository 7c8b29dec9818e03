#include "model/TrainingModel.h"

#include "manager/Game.h"
#include "model/ClockModel.h"
#include "rules/garage/Training.h"

namespace {
const Wait trainings{trainingIsDue};
}  // namespace

bool canTrain(TankId tank) {
  return !whyNotTrain(user().player(), tank, trainingOptions.front(), user().now());
}
