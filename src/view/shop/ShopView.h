#pragma once

#include "engine/ScrollView.h"
#include "view/BaseView.h"

// Leads to the prop shop, the tank factory and the black market.
class ShopView : public BaseView {
 public:
  ShopView();
  void fit() override;

 private:
  ScrollView& cards_;
};
