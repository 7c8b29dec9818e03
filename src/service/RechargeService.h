#pragma once

#include "service/Requests.h"

struct Product;

// Buys something for real money: orders it from the server, lets the store take the money and hands
// the receipt in. A member of the screen that sells.
class RechargeService {
 public:
  void buy(const Product& product);

 private:
  void handIn(const std::string& receipt);

  PendingReply request_;
};
