#include "view/exchange/ExCDKeyDialog.h"

#include "command/AwardCommand.h"
#include "manager/Game.h"
#include "rules/GiftCode.h"
#include "widget/InputBox.h"

ExCDKeyDialog::ExCDKeyDialog()
    : BaseDialog("view/exchange/ExCDKeyDialog"),
      code_(addInput(find("input_bg"), "请输入礼包码", int(longestGiftCode))) {
  auto& confirm = find<Button>("confirm_btn");
  confirm.setEnabled(false);
  code_.onChange([this, &confirm] { confirm.setEnabled(!code_.text().empty()); });
  code_.onEnter([this] { redeem(); });
  confirm.onClick([this] { redeem(); });
  find<Button>("clear_btn").onClick([this, &confirm] {
    code_.setText("");
    confirm.setEnabled(false);
  });
  useFrame(5);
  useCloseControl();
  closeOutside();
}

void ExCDKeyDialog::redeem() {
  if (request_ || code_.text().empty()) return;
  request_ = requests().send("gift_code.redeem", {{"code", code_.text()}}, [this](const Reply& r) {
    code_.setText("");
    find<Button>("confirm_btn").setEnabled(false);
    showAwards(r.awards());
  });
}
