#include "view/login/RegisterDialog.h"

#include "manager/Game.h"
#include "rules/Lengths.h"
#include "view/login/AgreeDialog.h"
#include "widget/InputBox.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {
constexpr const char* kAgreeFirst = "请先阅读并同意用户服务协议";
}

RegisterDialog::RegisterDialog()
    : BaseDialog("view/login/RegisterDialog"),
      account_(addInput(layout().find("inputBg_1"),
                        "账号：" + std::to_string(shortestAccountName) + "-" +
                            std::to_string(longestAccountName) + "个字母数字组合",
                        int(longestAccountName))),
      password_(addInput(layout().find("inputBg_2"),
                         "密码：" + std::to_string(shortestPassword) + "-" +
                             std::to_string(longestPassword) + "个字符",
                         int(longestPassword))),
      registered_(loginService().onLogin([this] { close(); })) {
  auto& clear = layout().find("tick_1");
  layout().find<Widget>("showPWBtn").onClick([this, &clear] {
    clear.setVisible(!clear.visible());
    password_.setPassword(!clear.visible());
  });
  auto& agreed = layout().find("tick_2");
  auto& finish = layout().find<Button>("finishBtn");
  layout().find<Widget>("agreeBtn").onClick([&agreed, &finish] {
    agreed.setVisible(!agreed.visible());
    finish.setEnabled(agreed.visible(), kAgreeFirst);
  });
  password_.onEnter([this, &finish] { finish.enabled() ? this->finish() : toast(kAgreeFirst); });
  auto& agreement = layout().find<Widget>("agreeText");
  agreement.onClick([] { openView<AgreeDialog>(); });
  // As designed its centre would push it under the box.
  agreement.setAnchor({0, 0.5f});
  agreement.setPosition({12, agreement.position().y});
  layout().find<Button>("returnBtn").onClick([this] { close(); });
  finish.onClick([this] { this->finish(); });
}

void RegisterDialog::finish() {
  if (!loginService().busy()) loginService().registerAccount(account_.text(), password_.text());
}
