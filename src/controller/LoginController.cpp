#include "controller/LoginController.h"

#include "command/AwardCommand.h"
#include "manager/Game.h"
#include "rules/campaign/Guide.h"
#include "view/BaseAlert2.h"
#include "view/guide/CGView.h"
#include "view/guide/noviceGuide/CreateRole.h"
#include "view/guide/noviceGuide/SelectOneTank.h"
#include "view/login/AnnouncementDialog.h"
#include "view/main/MainView.h"
#include "view/scene/LoginScene.h"
#include "widget/SceneTransition.h"
#include "widget/ViewStack.h"

namespace {

template <class View>
void turnTo() {
  views().closeAll();
  openView<View>();
}

}  // namespace

void beginGame() {
  openView<LoginScene>();
  tellAnnouncements();
}

void enterGame(int otherDistrict) {
  const auto play = [](bool hasRole) {
    if (hasRole)
      startPlaying();
    else
      changeScene([] { openView<CGView>(); });
  };
  loginService().enterDistrict(play, otherDistrict);
}

void createRole() {
  turnTo<CreateRole>();
}

void startPlaying(const AwardList& awards) {
  loginModel().rememberDistrict();
  if (!user().get<Guide>().hasPassed(Guide::firstTanks)) return turnTo<SelectOneTank>();
  changeScene([awards] {
    openView<MainView>();
    showAwards(awards);
  });
}

void returnToLogin() {
  changeScene([] {
    requests().endLogin();
    openView<LoginScene>();
  });
}

void endLogin(bool playsElsewhere) {
  if (!views().find("BaseAlert2")) openView<BaseAlert2>(playsElsewhere);
}
