#include "view/common/HelpDialog.h"

#include "engine/ScrollView.h"
#include "manager/Game.h"
#include "rules/Help.h"
#include "view/style/Type.h"
#include "widget/ViewStack.h"

HelpDialog::HelpDialog(const std::string& title, const std::string& content)
    : BaseDialog("view/common/HelpDialog") {
  layout().find<Text>("titleTxt").setText(title);
  auto& scroll = layout().find<ScrollView>("scrollView");
  constexpr float kMargin = 14;
  auto text = std::make_unique<Text>();
  text->setName("content");
  text->setStyle(type::text(ink::kCream));
  text->setBox(Size{scroll.size().width - 2 * kMargin, 0});
  text->setText(content);
  text->setAnchor({0, 1});
  scroll.setInnerSize({scroll.size().width, text->size().height + 2 * kMargin});
  text->setPosition({kMargin, scroll.innerSize().height - kMargin});
  scroll.content().add(std::move(text));
  useFrame(5);
  useCloseControl();
  closeOutside();
}

void openHelp(int id) {
  const auto& rules = tables().of<ModuleRules>().at(id);
  openView<HelpDialog>(rules.title, rules.content);
}
