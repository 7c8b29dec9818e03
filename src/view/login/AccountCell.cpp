#include "view/login/AccountCell.h"

AccountCell::AccountCell(const std::string& account, std::function<void()> choose)
    : BaseItem("view/login/AccountCell") {
  auto& select = layout().find<Button>("selectBtn");
  select.setTitle(account);
  select.onClick(std::move(choose));
}
