#include "model/PurchaseModel.h"

#include "engine/Touch.h"
#include "manager/Game.h"

PurchaseModel::PurchaseModel() : done_(requests().onDeed([] { touches().done(); })) {}
