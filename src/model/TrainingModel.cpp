#include "model/TrainingModel.h"

#include "manager/Game.h"
#include "rules/garage/Training.h"

bool canTrain(TankId tank) {
  return !whyNotTrain(user().player(), tank, trainingOptions.front(), user().now());
}
