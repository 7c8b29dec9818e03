#include "command/RefusalCommand.h"

#include "manager/Game.h"
#include "rules/Texts.h"
#include "view/common/BuyOrUseDialog.h"
#include "view/common/DiamondDialog.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

void showRefusal(Refusal code) {
  if (code == shortOf(AwardType::Diamond)) {
    openView<DiamondDialog>();
  } else if (code == shortOf(AwardType::Energy)) {
    openView<BuyOrUseDialog>();
  } else {
    toast(resultMessage(tables(), code));
  }
}
