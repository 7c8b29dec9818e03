#include "view/common/EnergyNode.h"

#include "manager/Game.h"
#include "view/common/BuyOrUseDialog.h"
#include "view/common/followTime.h"
#include "widget/ViewStack.h"

EnergyNode::EnergyNode() : BaseItem("view/common/EnergyNode") {
  showEnergy(layout());
}

void showEnergy(Node& parent) {
  auto& text = parent.find<Text>("energyTxt");
  text.setMaxWidth(text.size().width);
  text.setBox({});  // which would break a long number into two lines
  const auto show = [&text] {
    text.setText(std::to_string(user().amount(AwardType::Energy)) + "/" +
                 std::to_string(energyCap(user().commander().level)));
  };
  show();
  text.keep(followTime(show));
  parent.find<Widget>("addEnergyBtn").onClick([] { openView<BuyOrUseDialog>(); });
}
