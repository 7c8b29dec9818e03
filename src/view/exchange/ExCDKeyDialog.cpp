#include "view/exchange/ExCDKeyDialog.h"

#include "command/AwardCommand.h"
#include "manager/Game.h"
#include "rules/GiftCode.h"
#include "widget/InputBox.h"
#include "widget/Toast.h"

ExCDKeyDialog::ExCDKeyDialog()
    : BaseDialog("view/exchange/ExCDKeyDialog"),
      code_(addInput(find("input_bg"), "请输入兑换码", int(longestGiftCode))) {
  code_.onEnter([this] { redeem(); });
  find<Button>("confirm_btn").onClick([this] { redeem(); });
  find<Button>("clear_btn").onClick([this] { code_.setText(""); });
  useFrame(5);
  useCloseControl();
  closeOutside();
}

void ExCDKeyDialog::redeem() {
  if (request_) return;
  if (code_.text().empty()) return toast("请输入兑换码");
  request_ = requests().send("gift_code.redeem", {{"code", code_.text()}}, [this](const Reply& r) {
    code_.setText("");
    showAwards(r.awards());
  });
}
