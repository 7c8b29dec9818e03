#include "view/operatingActivities/heroicRacing/HeroicRacingDialog.h"

#include "command/AwardCommand.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/event/HeroicRacing.h"
#include "view/Entrance.h"
#include "view/common/followTime.h"
#include "view/operatingActivities/EventParts.h"
#include "view/operatingActivities/heroicRacing/HeroicRacingItem.h"
#include "view/template/LadderRow.h"
#include "widget/ViewStack.h"

namespace {

constexpr Rect kGoals{0, 0, HeroicRacingItem::size.width, 440};
constexpr Vec2 kHero{-374, -43};  // beside the list

const Entrance entrance{ModuleType::HeroicRacing, [] { openView<HeroicRacingDialog>(); }};

}  // namespace

HeroicRacingDialog::HeroicRacingDialog()
    : BaseDialog("view/operatingActivities/heroicRacing/HeroicRacingDialog"),
      goals_(find("listViewContainer"), kGoals, {.size = HeroicRacingItem::size}, [this](int row) {
        const Rung& rung = rungs_[size_t(row)];
        return std::make_unique<HeroicRacingItem>(
            tables().of<RacingGoal>().at(rung.id), rung, [this, id = rung.id] {
              claim_ = requests().send("award.claim",
                                       {{"ladder", racingGoals.terms().name}, {"row", id}},
                                       [](const Reply& reply) { toastAwards(reply.awards()); });
            });
      }) {
  find("container")
      .make<Sprite>("Resources/operatingActivities/heroicRacing/hero.jpg")
      .setPosition(kHero);
  useFrame(1, "Resources/operatingActivities/title/heroic_racing.png");
  closeOutside();
  show();
  goals_.scrollTo(firstReady(rungs_));
  following_ = followTime([this] { show(); });
}

void HeroicRacingDialog::show() {
  find<Text>("timeTxt").setText(timeLeftOf(heroicRacing));
  find<Text>("leftDiamondTxt").setText(std::to_string(diamondsAhead(tables(), user().player())));
  rungs_ = rungsOf(racingGoals);
  goals_.show(int(rungs_.size()));
}
