#include "view/BaseAlert2.h"

#include "controller/LoginController.h"

BaseAlert2::BaseAlert2() : BaseDialog("view/alert/BaseAlert2") {
  layout().find<Button>("close").onClick([this] { back(); });
}

void BaseAlert2::back() {
  returnToLogin();
}
