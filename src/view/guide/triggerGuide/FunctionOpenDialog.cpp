#include "view/guide/triggerGuide/FunctionOpenDialog.h"

#include "engine/Sprite.h"
#include "rules/Unlocks.h"
#include "utils/ColorMapUtil.h"
#include "view/style/Type.h"

FunctionOpenDialog::FunctionOpenDialog(const Unlock& feature)
    : BaseDialog("view/guide/triggerGuide/FunctionOpenDialog") {
  find("bg").setVisible(false);  // the backdrop covers wider screens too
  find<Sprite>("icon").setPicture(feature.picture());
  auto& name = find("container").make<Text>(feature.name, 32);
  name.setStyle(type::onPicture(type::heading(ink::kGold)));
  name.setPosition({0, 128});
  if (feature.introduction2.empty())
    find<Text>("des").setText(feature.introduction);
  else
    showMarkup(find<Text>("des"), feature.introduction2);
  find<Button>("close_btn").onClick([this] { close(); });
}
