#include "view/common/DiamondDialog.h"

#include "command/RefusalCommand.h"
#include "rules/Commander.h"
#include "view/Entrance.h"
#include "widget/ViewStack.h"

namespace {
const WayOut moreDiamonds{shortOf(AwardType::Diamond), [] { openView<DiamondDialog>(); }};
}

DiamondDialog::DiamondDialog() : BaseDialog("view/common/DiamondDialog") {
  layout().find<Button>("Button_1").onClick([this] { close(); });
  layout().find<Button>("Button_2").onClick([this] {
    close();
    openModule(ModuleType::Recharge);
  });
}
