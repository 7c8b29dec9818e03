#include "view/BaseAlert2.h"

#include "controller/LoginController.h"

BaseAlert2::BaseAlert2(bool playsElsewhere)
    : BaseDialog("view/alert/BaseAlert2"), playsElsewhere_(playsElsewhere) {
  layout().find<Button>("close").onClick([this] { back(); });
}

void BaseAlert2::back() {
  returnToLogin(playsElsewhere_ ? "您的账号刚在另一台设备登录" : "");
}
