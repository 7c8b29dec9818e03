#include "rules/Recharge.h"

#include <algorithm>
#include <cstdio>

#include "rules/Vip.h"
#include "server/Mail.h"
#include "server/Request.h"
#include "server/Store.h"

namespace {

constexpr Time orderLife = days(60);
constexpr size_t mostOrders = 200;

// What a player has wanted to buy and the server has not yet seen paid. The store passes an order's
// name on with the money, so that each payment is credited once, to whom it belongs.
struct Orders {
  static constexpr const char* section = "_orders";
  struct Open {
    std::string product;
    Time time = 0;
    void fields(auto& f) { f("product", product), f("time", time); }
  };
  std::map<std::string, Open> open;
  void fields(auto& f) { f("open", open); }
};

void forgetOld(Orders& orders, Time now) {
  std::erase_if(orders.open,
                [&](const auto& order) { return order.second.time < now - orderLife; });
  if (orders.open.size() < mostOrders) return;
  orders.open.erase(std::ranges::min_element(orders.open, {},
                                             [](const auto& order) { return order.second.time; }));
}

Outcome order(Request& request) {
  const Store* store = request.store();
  if (!store) return storeClosed;
  const auto product = request.arg<std::string>("product");
  if (!findProduct(request.tables(), product)) return notUnderstood;
  auto& orders = request.player().edit<Orders>();
  forgetOld(orders, request.now());
  char name[33];
  std::snprintf(name, sizeof name, "%016llx%016llx",
                static_cast<unsigned long long>(request.random().next()),
                static_cast<unsigned long long>(request.random().next()));
  orders.open[name] = {product, request.now()};
  request.answer("order", std::string(name));
  request.answer("store", store->name());
  return done;
}

void credit(Request& request, const Product& product) {
  Player& player = request.player();
  const int64_t diamonds = diamondsFor(player, product);
  auto& recharges = player.edit<Recharges>();
  recharges.bought.insert(product.id);
  recharges.diamonds += product.diamonds;
  if (product.card) activate(recharges, product.card, product.days, request.now());
  player.edit<Commander>().vip = vipLevelFor(request.tables(), recharges.diamonds).id;

  request.grant({{diamonds, AwardType::Diamond, 0}});
  post(request, request.playerId(), product.card ? 6007 : 6008, {std::to_string(diamonds)});
  request.announce(Act::Recharged, product.diamonds);
  if (product.card) request.announce(Act::BoughtMonthCard, 1, product.card);
}

Outcome confirm(Request& request) {
  const Store* store = request.store();
  if (!store) return storeClosed;
  const auto receipt = request.arg<std::string>("receipt");
  const std::string paid = request.slowly([store, receipt] { return store->paidOrder(receipt); });
  const auto& open = request.player().get<Orders>().open;
  const auto order = open.find(paid);
  if (order == open.end()) return orderUnknown;
  const Product& product = *findProduct(request.tables(), order->second.product);
  request.player().edit<Orders>().open.erase(paid);
  credit(request, product);
  return done;
}

const Feature recharge{{"recharge.order", order}, {"recharge.confirm", confirm}};

}  // namespace
