#include "view/login/AccountList.h"

#include <algorithm>

#include "view/login/AccountCell.h"

namespace {
constexpr float kWidth = 450, kInputHeight = 62;
constexpr size_t kMostInSight = 3;
}  // namespace

AccountList::AccountList(const std::vector<RememberedAccount>& accounts,
                         const std::function<void(const RememberedAccount&)>& choose) {
  setName("accountList");
  const float inSight = AccountCell::height * float(std::min(accounts.size(), kMostInSight));
  const float all = AccountCell::height * float(accounts.size());
  setSize({kWidth, inSight});
  setInnerSize({kWidth, all});
  setPosition({-kWidth / 2, -kInputHeight - inSight});
  float top = all;
  for (const RememberedAccount& account : accounts) {
    top -= AccountCell::height;
    auto& cell =
        content().make<AccountCell>(account.label(), [choose, account] { choose(account); });
    cell.setPosition({0, top - 2});  // the design's row begins 2 above its origin
  }
}
