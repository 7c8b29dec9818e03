#pragma once

#include <functional>

#include "engine/ScrollView.h"
#include "model/LoginModel.h"

// The drop-down of remembered accounts. It hangs from the top centre of the account input.
class AccountList : public ScrollView {
 public:
  AccountList(const std::vector<RememberedAccount>& accounts,
              const std::function<void(const RememberedAccount&)>& choose);
};
