#include "view/soulRoad/SoulRoadView.h"

#include "manager/Game.h"
#include "model/RedDotModel.h"
#include "model/StrongModel.h"
#include "rules/Unlocks.h"
#include "view/Entrance.h"
#include "view/activity/MoreAttempts.h"
#include "widget/ViewStack.h"

namespace {

const Trials& road() {
  return user().get<SoulRoad>();
}

const Entrance entrance{ModuleType::SoulRoad, [] { openView<SoulRoadView>(); }, nullptr,
                        [] { return road().attempts.left(soulRoadTerms, user().now()); }};
const RedDotRule waits{"soul_road", [] {
                         return hasAttempt(road().attempts, soulRoadTerms) ||
                                !whyNotTakeDaily(road(), user().now());
                       }};

const Advice soulsToWin{
    ModuleType::SoulRoad, [](Advisor& advisor) {
      if (!hasAttempt(road().attempts, soulRoadTerms)) return;
      advisor.lead({.name = "高级军魂", .line = unlockOf(tables(), "soul_road").introduction});
    }};

}  // namespace

SoulRoadView::SoulRoadView()
    : TrialsView({"Resources/soulRoad/", "soul_road", "soul_road_monster", soulRoadStages(tables()),
                  soulRoadTerms},
                 road) {
  blueButton(foot(), "布阵", [] { openModule(ModuleType::Formation); });
  show();
}

TankPlaces SoulRoadView::team() const {
  return user().get<Garage>().formation;
}

void SoulRoadView::challenge(int stage) {
  send({{"stage", stage}});
}
