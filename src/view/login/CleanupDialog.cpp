#include "view/login/CleanupDialog.h"

CleanupDialog::CleanupDialog(std::function<void()> keep, std::function<void()> clear)
    : BaseDialog("view/login/CleanupDialog"), keep_(std::move(keep)) {
  find<Button>("Button_no").onClick([this] { back(); });
  find<Button>("Button_ok").onClick([this, clear = std::move(clear)] {
    close();
    clear();
  });
}

void CleanupDialog::back() {
  close();
  keep_();
}
