#include "view/common/DiamondDialog.h"

#include "widget/Toast.h"

DiamondDialog::DiamondDialog() : BaseDialog("view/common/DiamondDialog") {
  layout().find<Button>("Button_1").onClick([this] { close(); });
  layout().find<Button>("Button_2").onClick([this] {
    close();
    toast("充值尚未开放");
  });
}
