#include "model/PurchaseModel.h"

#include <utility>

#include "engine/Touch.h"
#include "manager/Game.h"

PurchaseModel::PurchaseModel()
    : changed_(user().onChange([this] {
        const int64_t left = user().amount(AwardType::Diamond);
        if (left < std::exchange(diamonds_, left)) touches().changed();
      })) {}
