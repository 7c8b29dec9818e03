#include "view/guide/noviceGuide/SelectOneTank.h"

#include "controller/LoginController.h"
#include "engine/Display.h"
#include "manager/Game.h"
#include "rules/campaign/Guide.h"
#include "view/common/Breathe.h"

SelectOneTank::SelectOneTank() : BaseView("view/guide/noviceGuide/SelectOneTank") {
  for (const char* name : {"xsyd_0018_28", "xsyd_0017_27"}) {
    Node& officer = layout().find(name);
    officer.keep(breathe(officer));
  }
  layout().find<Button>("confirmBtn").onClick([this] {
    if (!finishing_) finishSteps();
  });
}

void SelectOneTank::fit() {
  BaseView::fit();
  // The officers stand on the edge of the screen, which may lie below the stage.
  for (const char* side : {"left", "right"}) {
    Node& officer = layout().find(side);
    officer.setPosition({officer.position().x, Display::get().screen().y});
  }
}

// The opening and role creation are steps too; the last one pays the tanks.
void SelectOneTank::finishSteps() {
  const int step = user().get<Guide>().step;
  finishing_ = requests().send("guide.finish_step", {{"step", step}}, [this](const Reply& reply) {
    if (user().get<Guide>().hasPassed(Guide::firstTanks))
      startPlaying(reply.awards());
    else
      finishSteps();
  });
}
