#include "view/operatingActivities/heroicRacing/HeroicRacingItem.h"

#include "command/RefusalCommand.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/campaign/Checkpoint.h"
#include "rules/campaign/Scene.h"
#include "rules/event/EventRefusals.h"
#include "view/operatingActivities/EventParts.h"
#include "view/style/Type.h"

HeroicRacingItem::HeroicRacingItem(const RacingGoal& goal, const Rung& rung,
                                   std::function<void()> claim)
    : BaseItem("view/operatingActivities/heroicRacing/HeroicRacingItem") {
  const auto& checkpoint = tables().of<Checkpoint>().at(goal.checkpoint);
  find<Sprite>("Image").setPicture("Resources/campaign/" + std::to_string(checkpoint.picture) +
                                   ".jpg");
  type::onPicture(find<Text>("sceneTxt"));
  find<Text>("sceneTxt").setText(tables().of<Scene>().at(checkpoint.scene).name);
  find<Text>("nameTxt").setText("通关 " + checkpoint.number() + " " + checkpoint.name + " 精英");
  find<Text>("awardTxt").setText(std::to_string(goal.award.front().num));
  showClaim(find<Button>("getBtn"), find("hasGot"), rung, wordsOf(goalNotReached),
            std::move(claim));
}
