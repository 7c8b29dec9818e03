#include "rules/Items.h"

#include <algorithm>

#include "rules/Holdings.h"
#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

// Opens and uses all that can be, and sells what is good for nothing else.
void use(Life& life) {
  const auto items = life.player().get<Depot>().items;
  for (const auto& [id, count] : items) {
    const ItemModel& item = life.tables().of<ItemModel>().at(id);
    const int64_t most = item.maxUse > 0 ? std::min(count, item.maxUse) : count;
    if (!whyNotUse(life.player(), item, most)) {
      life.request("item.use", {{"item", id}, {"count", most}, {"choice", 0}});
    } else if (!item.usable && !whyNotSell(life.player(), item, count)) {
      life.request("item.sell", {{"item", id}, {"count", count}});
    }
  }
}

const Habit items{"items", When::Gather, use};

}  // namespace
