#include "view/technology/TechnologyView.h"

#include "manager/Game.h"
#include "model/TechnologyModel.h"
#include "view/Entrance.h"
#include "view/common/RedDot.h"
#include "view/technology/TechnologyDetailNewView.h"
#include "view/technology/TechnologyDetailView.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

const Entrance entrance{ModuleType::Technology, [] { openView<TechnologyView>(); }};

bool isOpen(int number) {
  return user().commander().level >= openLevelOfTemplate(number);
}

void open(int number) {
  if (!isOpen(number))
    toast("指挥官达到" + std::to_string(openLevelOfTemplate(number)) + "级后开启");
  else if (number <= technologyGroups)
    openView<TechnologyDetailView>(number);
  else
    openView<TechnologyDetailNewView>(armamentOfTemplate(number));
}

}  // namespace

TechnologyView::TechnologyView() : BaseView("view/technology/TechnologyView") {
  find<Widget>("closeBtn").onClick([this] { close(); });
  for (int number = 1; number <= templates; ++number) {
    const std::string n = std::to_string(number);
    find<Widget>("middleWheel_none" + n).onClick([number] { open(number); });
    addRedDot(find("nameBg_open" + n), "te_temp_" + n);
  }
  show();
  changed_ = user().onChange([this] { show(); });
}

void TechnologyView::show() {
  for (int number = 1; number <= templates; ++number) {
    const std::string n = std::to_string(number);
    const bool open = isOpen(number);
    find("middleWheel_wheel" + n).setVisible(open);
    find("middleWheel_close" + n).setVisible(!open);
    find<Sprite>("name" + n)
        .setPicture("Resources/technology/" + (open ? "openTxt" + n : "closeTxt") + ".png");
  }
}
