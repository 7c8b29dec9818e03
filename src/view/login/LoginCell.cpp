#include "view/login/LoginCell.h"

#include <algorithm>

#include "manager/Game.h"
#include "rules/Lengths.h"
#include "view/login/AccountList.h"
#include "view/login/RegisterDialog.h"
#include "widget/InputBox.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {
constexpr float kArrowWidth = 62;
}

LoginCell::LoginCell(std::function<void()> leave)
    : BaseItem("view/login/LoginCell"),
      account_(addInput(layout().find("inputBg_1"), "账号", int(longestAccountName), kArrowWidth)),
      password_(addInput(layout().find("inputBg_2"), "密码", int(longestPassword))) {
  password_.setPassword(true);
  password_.onEnter([this] { logIn(); });
  account_.onChange([this] {
    token_.clear();
    password_.setPlaceholder("密码");
  });
  layout().find<Button>("loginBtn").onClick([this] { logIn(); });
  layout().find<Button>("registerBtn").onClick([] { openView<RegisterDialog>(); });
  layout().find<Widget>("returnBtn").onClick(std::move(leave));
  auto& arrow = layout().find<Widget>("accountBtn");
  arrow.onClick([this] { toggleList(); });
  arrow.setVisible(!loginModel().accounts().empty());
}

void LoginCell::toggleList() {
  if (list_) {
    list_->remove();
    list_ = nullptr;
    return;
  }
  const auto choose = [this](const RememberedAccount& account) {
    account_.setText(account.label());
    password_.setText("");
    const bool opens = account.account.name.empty() || !loginModel().isRefused(account);
    password_.setPlaceholder(opens ? "已记住，可直接登录" : "密码");
    token_ = opens ? account.token : "";
    toggleList();
  };
  list_ = &layout().find("aList").make<AccountList>(loginModel().accounts(), choose);
}

void LoginCell::logIn() {
  if (loginService().busy()) return;
  const auto& accounts = loginModel().accounts();
  const auto remembered = std::ranges::find(accounts, token_, &RememberedAccount::token);
  if (remembered != accounts.end() && password_.text().empty()) {
    loginService().resume(*remembered);
  } else if (account_.text().empty()) {
    toast("请输入账号");
  } else if (password_.text().empty()) {
    toast("请输入密码");
  } else {
    loginService().logIn(account_.text(), password_.text());
  }
}
