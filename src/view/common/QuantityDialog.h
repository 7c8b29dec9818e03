#pragma once

#include "engine/TextField.h"
#include "view/BaseView.h"

// Asks how many of something: steps by 1 and 10, or a typed number. It never leaves the bounds.
class QuantityDialog : public BaseDialog {
 protected:
  QuantityDialog(std::string_view layout, int64_t most);

  // Lets the player type into the quantity box, which otherwise only shows the number.
  void letType();
  int64_t quantity() const { return quantity_; }
  static constexpr float coinScale = 0.42f;  // as designed it would cover the label before it
  void choose(int64_t quantity);

  // Called when the quantity changes.
  virtual void showQuantity() = 0;

 private:
  void read();
  void show();
  bool leadsOn(int step) const;

  int64_t most_;
  int64_t quantity_ = 1;
  TextField* input_ = nullptr;
};
