#include "view/singleHero/SingleHeroView.h"

#include "manager/Game.h"
#include "model/GarageModel.h"
#include "model/RedDotModel.h"
#include "rules/garage/TankStrength.h"
#include "utils/TipUtil.h"
#include "view/Entrance.h"
#include "view/activity/MoreAttempts.h"
#include "view/garage/TankSelectDialog.h"
#include "widget/ViewStack.h"

namespace {

const Trials& hero() {
  return user().get<LoneHero>();
}

const Entrance entrance{ModuleType::LoneHero, [] { openView<SingleHeroView>(); }, nullptr,
                        [] { return hero().attempts.left(loneHeroTerms, user().now()); }};
const RedDotRule waits{"single_hero", [] {
                         return hasAttempt(hero().attempts, loneHeroTerms) ||
                                !whyNotTakeDaily(hero(), user().now());
                       }};

}  // namespace

SingleHeroView::SingleHeroView()
    : TrialsView({"Resources/singleHero/", "single_hero", "single_hero_monster",
                  loneHeroStages(tables()), loneHeroTerms},
                 hero),
      hero_(heroOf(tables(), user().player())) {
  blueButton(foot(), "换车", [this] {
    openView<TankSelectDialog>("Resources/singleHero/ace.png", "出战", allTanks(),
                               [this](TankId tank) {
                                 hero_ = tank;
                                 offerStage();
                                 show();
                               });
  });
  show();
}

void SingleHeroView::show() {
  const Player& player = user().player();
  if (!player.get<Garage>().tanks.contains(hero_)) hero_ = heroOf(tables(), player);  // decomposed
  above(1, tables().of<TankModel>().at(hero_).name, [this] {
    openTip({1, AwardType::Tank, int(hero_)});
  });
  TrialsView::show();
}

TankPlaces SingleHeroView::team() const {
  return heroAlone(hero_);
}

void SingleHeroView::challenge(int stage) {
  send({{"stage", stage}, {"tank", hero_}});
}
