#include "view/login/AgreeDialog.h"

#include "engine/ScrollView.h"
#include "manager/Game.h"
#include "rules/Help.h"
#include "view/common/Ground.h"
#include "view/common/Shade.h"
#include "view/style/Type.h"

namespace {
constexpr int kAgreement = 90;  // in `module_rules`
}

AgreeDialog::AgreeDialog() : BaseDialog("view/login/AgreeDialog") {
  addGround(find("bg_2"), {20, 115, 790, 384});
  auto& scroll = find<ScrollView>("scrollView");
  auto& text = scroll.content().make<Text>();
  text.setName("agreement");
  text.setStyle(type::text(ink::kCream));
  text.setBox(Size{scroll.size().width, 0});
  text.setText(tables().of<ModuleRules>().at(kAgreement).content);
  text.setAnchor({0, 1});
  scroll.setInnerSize({scroll.size().width, text.size().height + shadeHeight});
  text.setPosition({0, scroll.innerSize().height});
  addShade(scroll);
  find<Button>("closeBtn").onClick([this] { close(); });
}
