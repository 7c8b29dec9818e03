#include "view/exchange/ExCDKeyDialog.h"

#include "command/AwardCommand.h"
#include "manager/Game.h"
#include "rules/GiftCode.h"
#include "widget/InputBox.h"

ExCDKeyDialog::ExCDKeyDialog()
    : BaseDialog("view/exchange/ExCDKeyDialog"),
      code_(addInput(find("input_bg"), "请输入礼包码", int(longestGiftCode))) {
  code_.onChange([this] { showButtons(); });
  code_.onEnter([this] { redeem(); });
  find<Button>("confirm_btn").onClick([this] { redeem(); });
  find<Button>("clear_btn").onClick([this] { clear(); });
  showButtons();
  useFrame(5);
  useCloseControl();
  closeOutside();
}

void ExCDKeyDialog::clear() {
  code_.setText("");
  showButtons();
}

void ExCDKeyDialog::showButtons() {
  for (const char* button : {"confirm_btn", "clear_btn"})
    find<Button>(button).setEnabled(!code_.text().empty());
}

void ExCDKeyDialog::redeem() {
  if (request_ || code_.text().empty()) return;
  request_ = requests().send("gift_code.redeem", {{"code", code_.text()}}, [this](const Reply& r) {
    clear();
    showAwards(r.awards());
  });
}
