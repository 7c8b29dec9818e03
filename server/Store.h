#pragma once

#include <string>

// Where players pay with real money. The server believes only what the store itself says.
class Store {
 public:
  virtual ~Store() = default;

  // How clients know the store, so that they ask the right one for the money.
  virtual std::string name() const = 0;

  // The order that a receipt proves to be paid; empty if it proves nothing. Throws if that can't be
  // told now. May be slow: it is called on a thread for slow work.
  virtual std::string paidOrder(const std::string& receipt) const = 0;
};

// Charges nothing and says so: for the game on its own, and for development.
class TestStore : public Store {
 public:
  std::string name() const override { return "test"; }
  std::string paidOrder(const std::string& receipt) const override { return receipt; }
};
