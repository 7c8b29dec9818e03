#include "rules/Recharge.h"

#include <algorithm>

#include "rules/Vip.h"
#include "server/Mail.h"
#include "server/Password.h"
#include "server/Request.h"
#include "server/Store.h"

namespace {

constexpr Time orderLife = days(60);
constexpr size_t mostOrders = 200;

// Orders that haven't been paid yet, by their ids. The store returns the id with the payment, so
// that each payment is credited once, to the player who made it.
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
  const std::string name = randomId();
  orders.open[name] = {product, request.now()};
  request.answer("order", name);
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
  const Product* product = findProduct(request.tables(), order->second.product);
  if (!product) return orderUnknown;  // until the tables have it again
  request.player().edit<Orders>().open.erase(paid);
  credit(request, *product);
  return done;
}

const Feature recharge{{"recharge.order", order}, {"recharge.confirm", confirm}};

}  // namespace
