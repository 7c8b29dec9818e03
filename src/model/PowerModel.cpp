#include "model/PowerModel.h"

#include <utility>

#include "engine/Ticker.h"
#include "manager/Game.h"
#include "model/GarageModel.h"
#include "view/BaseView.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

PowerModel::PowerModel()
    : switched_(user().onSwitch([this] { shown_.reset(); })),
      changed_(user().onChange([this] { compareSoon(); })),
      topChanged_(views().onTopChange([this] { compareSoon(); })) {}

// After the awards that came with the change have opened.
void PowerModel::compareSoon() {
  timer_ = ticker().after(0.05f, [this] { compare(); });
}

void PowerModel::compare() {
  const BaseView* top = views().top();
  if (!views().interruptible() || (top && top->name() == "AwardGetDialog")) return;
  const int64_t now = formationPower();
  const int64_t before = std::exchange(shown_, now).value_or(now);
  if (before > 0 && now > before) toastPower(before, now);
}
