#include "view/scene/MainScene.h"

#include "widget/SceneTransition.h"
#include "widget/ViewStack.h"

namespace {
void (*openHome)() = nullptr;
}

Home::Home(void (*open)()) {
  openHome = open;
}

void goHome(std::function<void()> then) {
  if (BaseView* first = views().first(); first && first->name() == "MainView") {
    views().closeAbove(*first);
    return then();
  }
  changeScene([then = std::move(then)] {
    openHome();
    then();
  });
}
