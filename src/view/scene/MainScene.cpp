#include "view/scene/MainScene.h"

#include "view/main/MainView.h"
#include "widget/SceneTransition.h"
#include "widget/ViewStack.h"

void goHome(std::function<void()> then) {
  if (auto* city = dynamic_cast<MainView*>(views().first())) {
    views().closeAbove(*city);
    return then();
  }
  changeScene([then = std::move(then)] {
    openView<MainView>();
    then();
  });
}
