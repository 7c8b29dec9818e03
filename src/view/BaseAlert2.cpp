#include "view/BaseAlert2.h"

#include "controller/LoginController.h"
#include "view/style/Type.h"

BaseAlert2::BaseAlert2(bool playsElsewhere) : BaseDialog("view/alert/BaseAlert2") {
  layout().find<Button>("close").onClick([this] { back(); });
  if (!playsElsewhere) return;
  auto& notice = find<Text>("Text_1");
  auto& why = notice.make<Text>("您的账号刚在别处登录");
  why.setStyle(type::text(ink::kGold));
  why.setPosition({notice.size().width / 2, notice.size().height + 18});
}

void BaseAlert2::back() {
  returnToLogin();
}
