#pragma once

#include <functional>

#include "service/Requests.h"

struct Product;

// Buys something for real money: orders it from the server, lets the store take the money and hands
// the receipt in. A member of the screen that sells.
class RechargeService {
 public:
  // Shows what is bought at the test store, and calls `paid` if the player agrees.
  using AskTestStore = std::function<void(const Product& product, std::function<void()> paid)>;

  explicit RechargeService(AskTestStore askTestStore) : askTestStore_(std::move(askTestStore)) {}

  void buy(const Product& product);

 private:
  void handIn(const std::string& receipt);

  AskTestStore askTestStore_;
  PendingReply request_;
};
