#include "model/PowerModel.h"

#include <utility>

#include "manager/Game.h"
#include "model/GarageModel.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

PowerModel::PowerModel()
    : changed_(user().onChange([this] { compare(); })),
      topChanged_(views().onTopChange([this] { compare(); })) {}

void PowerModel::compare() {
  if (player_ != user().commander().id) {
    player_ = user().commander().id;
    shown_.reset();
  }
  if (!views().interruptible()) return;
  const int64_t now = formationPower();
  const int64_t before = std::exchange(shown_, now).value_or(now);
  if (before > 0 && now > before) toastPower(before, now);
}
