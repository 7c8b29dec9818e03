#include "model/TrainingModel.h"

#include "manager/Game.h"
#include "rules/Training.h"

bool canTrain(TankId tank) {
  return !whyNotTrain(user().player(), tank, trainingOptions.front(), user().now());
}
