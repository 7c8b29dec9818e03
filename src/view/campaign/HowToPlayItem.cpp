#include "view/campaign/HowToPlayItem.h"

HowToPlayItem::HowToPlayItem(const Walkthrough& walkthrough, std::function<void()> watch)
    : BaseItem("view/campaign/HowToPlayItem") {
  layout().setPosition({0, 20});  // its frame begins below its origin
  auto& name = find<Text>("nameTxt");
  name.setBox({});  // the level stands within its box
  name.setMaxWidth(195);
  name.setText(walkthrough.name);
  find<Text>("lvTxt").setText("LV." + std::to_string(walkthrough.level));
  find<Button>("seeBtn").onClick(std::move(watch));
}
