#include "view/login/EnterGameCell.h"

#include "controller/LoginController.h"
#include "manager/Game.h"
#include "view/login/BindAccountDialog.h"
#include "view/login/DistrictDialog.h"
#include "view/login/ReminderDialog.h"
#include "widget/ViewStack.h"

EnterGameCell::EnterGameCell(std::function<void()> changeAccount)
    : BaseItem("view/login/EnterGameCell"), changed_(loginModel().onChange([this] { show(); })) {
  layout().find<Widget>("changeAccountBtn").onClick(changeAccount);
  layout().find<Widget>("changeDistrictBtn").onClick([] { openView<DistrictDialog>(); });
  layout().find<Button>("EnterBtn").onClick([] { enterGame(); });
  layout().find<Button>("loginBtn").onClick(changeAccount);
  layout().find<Button>("QuickStartBtn").onClick([] { openView<ReminderDialog>(); });

  // The row's touch area lies over the offer, which needs one of its own.
  auto& offer = layout().find<Text>("accountLabel");
  offer.setZ(1);
  offer.onClick([] { openView<BindAccountDialog>(); });
  show();
}

void EnterGameCell::show() {
  const RememberedAccount* account = loginModel().account();
  layout().find("cell_1").setVisible(account != nullptr);
  layout().find("EnterBtn").setVisible(account != nullptr);
  layout().find("loginNode").setVisible(account == nullptr);
  if (account) {
    layout().find<Text>("accountTxt").setText(account->label());
    layout().find("accountLabel").setVisible(account->account.name.empty());
  }
  const DistrictInfo* district = loginModel().district();
  auto& text = layout().find<Text>("districtTxt");
  text.setText(district ? "S" + std::to_string(district->number) + "-" + district->name : "");
  text.setMaxWidth(370);
}
