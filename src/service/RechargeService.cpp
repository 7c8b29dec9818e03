#include "service/RechargeService.h"

#include "command/AwardCommand.h"
#include "manager/Game.h"
#include "rules/Recharge.h"
#include "widget/Toast.h"

void RechargeService::buy(const Product& product) {
  if (request_) return;
  request_ = requests().send("recharge.order", {{"product", product.id}},
                             [this, &product](const Reply& reply) {
                               const auto order = reply.get<std::string>("order");
                               if (reply.get<std::string>("store") == "test") {
                                 return askTestStore_(product, [this, order] { handIn(order); });
                               }
                               toast("请更新游戏后再充值");  // this version doesn't know the store
                             });
}

void RechargeService::handIn(const std::string& receipt) {
  request_ = requests().send("recharge.confirm", {{"receipt", receipt}},
                             [](const Reply& reply) { showAwards(reply.awards()); });
}
