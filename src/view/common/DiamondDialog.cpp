#include "view/common/DiamondDialog.h"

#include "view/Entrance.h"

DiamondDialog::DiamondDialog() : BaseDialog("view/common/DiamondDialog") {
  layout().find<Button>("Button_1").onClick([this] { close(); });
  layout().find<Button>("Button_2").onClick([this] {
    close();
    openModule(ModuleType::Recharge);
  });
}
