#include "rules/Items.h"

#include "server/Request.h"

namespace {

Outcome use(Request& request) {
  const auto count = request.arg<int64_t>("count", 1);
  const ItemModel* item = request.tables().of<ItemModel>().find(request.arg<ItemId>("item"));
  if (!item) return notUnderstood;
  if (const Outcome no = whyNotUse(request.player(), *item, count)) return no;

  AwardList awards;
  if (const AwardList choice = choiceOf(request.tables(), *item); !choice.empty()) {
    const int chosen = request.arg<int>("choice", -1);
    if (chosen < 0 || chosen >= std::ssize(choice)) return noAwardChosen;
    awards.push_back(choice[size_t(chosen)]);
    awards.back().num *= count;
  }
  const AwardEntry price{count, AwardType::Item, static_cast<int>(item->id)};
  if (const Outcome no = request.pay({price})) return no;
  for (int64_t i = 0; i < count; ++i) {
    add(awards, openItem(request.tables(), *item, request.random()));
  }
  request.grant(awards);
  request.announce(Act::UsedItem, count, static_cast<int>(item->id));
  return done;
}

Outcome sell(Request& request) {
  const auto count = request.arg<int64_t>("count", 1);
  const ItemModel* item = request.tables().of<ItemModel>().find(request.arg<ItemId>("item"));
  if (!item) return notUnderstood;
  if (const Outcome no = whyNotSell(request.player(), *item, count)) return no;

  const AwardEntry price{count, AwardType::Item, static_cast<int>(item->id)};
  if (const Outcome no = request.pay({price})) return no;
  request.grant({{count * item->price, AwardType::Silver, 0}});
  return done;
}

const Feature items{{"item.use", use}, {"item.sell", sell}};

}  // namespace
