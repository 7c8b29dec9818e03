#pragma once

#include <functional>
#include <string>

#include "view/BaseView.h"

// Asks whether to buy something for diamonds: 确定要花费 20 钻石购买 5次挑战次数 吗？
class BuyNumDialog : public BaseDialog {
 public:
  BuyNumDialog(int64_t price, const std::string& goods, std::function<void()> buy);
};
