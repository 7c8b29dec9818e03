#include "rules/daily/Supply.h"

#include "rules/TextValues.h"

namespace {
const TextValue supplyTexts[] = {{"free_supplies", freeSupplies}, {"supply_hour", supplyHour}};
}  // namespace
