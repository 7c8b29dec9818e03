#include "model/GuideModel.h"

#include <algorithm>

#include "manager/Game.h"
#include "model/GarageModel.h"
#include "model/StrongModel.h"
#include "rules/Holdings.h"
#include "rules/Mail.h"
#include "rules/Recharge.h"
#include "rules/TankModel.h"
#include "rules/TimedEvent.h"
#include "rules/Unlocks.h"
#include "rules/campaign/Campaign.h"
#include "rules/campaign/Guide.h"
#include "rules/daily/Tasks.h"
#include "rules/event/LoginGift.h"
#include "rules/garage/Newcomer.h"
#include "rules/garage/TankStrength.h"
#include "rules/shop/Recruitment.h"
#include "utils/AwardUtils.h"
#include "view/Entrance.h"
#include "view/campaign/ChapterView.h"
#include "view/campaign/SceneView.h"
#include "view/garage/offerNewcomer.h"
#include "view/task/TaskDialog.h"
#include "widget/ViewStack.h"

namespace {

constexpr int64_t kLeastEnergy = 5;  // cost of the cheapest fight

// The guide's step that first points at the feature, or 0. All else comes after the guide.
int stepOf(ModuleType module) {
  for (const GuideLine& line : tables().of<GuideLine>()) {
    if (line.leadsTo == module) return line.step;
  }
  return 0;
}

// Where several features meet, the way in appears with the first of them.
ModuleType firstOf(ModuleType module) {
  switch (module) {
    case ModuleType::Events:
      return ModuleType::LoginGift;
    case ModuleType::BattleRoom:
      return ModuleType::Invasion;
    default:
      return module;
  }
}

NextThing hintAt(const Improvement& way) {
  const std::string price = way.priceText();
  return {way.name + (price.empty() ? "" : "：" + price), [way] { way.go(); }};
}

}  // namespace

bool townShows(ModuleType module) {
  const Player& player = user().player();
  const auto& guide = player.get<Guide>();
  if (guide.knowsTown) return true;
  if (!hasEntrance(module)) return false;
  const int step = module == ModuleType::None ? 0 : stepOf(module);
  if (guide.step != Guide::finished) return step && guide.step >= step;
  if (step) return true;
  if (module == ModuleType::Mail && !user().get<Mailbox>().mails.empty()) return true;
  // What was bought arrives there.
  const bool hasBought = user().get<Recharges>().diamonds > 0;
  if (hasBought && (module == ModuleType::Mail || module == ModuleType::Events)) return true;
  const int level = user().commander().level;
  for (const Introduction& introduction : tables().of<Introduction>()) {
    if (introduction.module == firstOf(module))
      return introduction.isDue(tables(), player, user().now()) ||
             guide.introduced.contains(introduction.id);
  }
  for (const EventDates& event : tables().of<EventDates>()) {
    if (event.module == module && !event.isFor(player)) return false;
  }
  const Unlock* unlock = unlockOf(tables(), firstOf(module));
  return !unlock || unlock->isOpen(level);
}

NextThing nextThing() {
  if (const auto newcomer = findNewcomer(tables(), user().player())) {
    const std::string what = newcomer->instead != TankId{} ? "上阵："
                             : newcomer->isBare            ? "装备："
                                                           : "训练：";
    return {what + tables().of<TankModel>().at(newcomer->tank).name,
            [newcomer] { offerNewcomer(*newcomer); }};
  }
  const auto fielded = fieldedTanks();
  const auto forFielded = [&fielded](const std::string& order) {
    return [fielded, order] {
      for (const TankId tank : fielded) requests().order(order, {{"tank", tank}});
    };
  };
  if (std::ranges::any_of(fielded, canCarryBetter))
    return {"换上新装备", forFielded("equip.mount_best")};
  if (whenOpened(ModuleType::Crew).empty() && std::ranges::any_of(fielded, canSeatBetter))
    return {"乘员上阵", forFielded("crew.serve_best")};
  if (townShows(ModuleType::Tasks)) {
    const auto tasks = offeredTasks(tables(), user().player(), user().now());
    if (!tasks.empty() && tasks.front().progress.isReached())
      return {"领取：" + tasks.front().name, [task = tasks.front()] {
                static PendingReply claim;  // one at a time
                claim = claimTask(task);
              }};
  }
  const auto& progress = user().get<CampaignProgress>();
  for (const Chapter& chapter : tables().of<Chapter>()) {
    if (!awardWaits(tables(), user().player(), chapter, user().now())) continue;
    return {"领取战役奖励", [id = chapter.id] {
              openView<ChapterView>(id);
              for (const Scene& scene : scenesOf(tables(), id).rows()) {
                if (whyNotClaim(tables(), user().player(), sceneAwards, scene, user().now()))
                  continue;
                openView<SceneView>(scene.id);
                return;
              }
            }};
  }
  // Each day's free tank, before anything is spent on those that it may replace.
  if (townShows(ModuleType::Recruitment) &&
      !whyNotDraw(user().player(), RecruitCard::FiringLine, Draw::Free, user().now()))
    return {"免费招募", [] { openModule(ModuleType::Recruitment); }};
  const CheckpointId next{static_cast<int>(progress.cleared) + 1};
  const auto* checkpoint = tables().of<Checkpoint>().find(next);
  std::vector<Improvement> ways;
  if (const Checkpoint* wall = wallAhead()) {
    const Formation enemy = enemyOf(*wall);
    ways = improvements({}, &enemy);
  }
  const auto best = std::ranges::find_if(ways, &Improvement::isWorthwhile);
  if (best != ways.end()) return hintAt(*best);
  // Without energy there is nothing more to do today: point at tomorrow's award.
  if (user().amount(AwardType::Energy) < kLeastEnergy) {
    const AwardList gift = loginGiftOfTomorrow(tables(), user().player(), user().now());
    if (!gift.empty())
      return {"明天：" + lookOf(gift.front()).name, [] { openModule(ModuleType::LoginGift); }};
  }
  // After a defeat another try is worth it with a twentieth more. Until then there is more to win.
  const auto source = std::ranges::find(ways, false, &Improvement::isAtHand);
  if (source != ways.end() && formationPower() * 20 < progress.lostWith * 21)
    return hintAt(*source);
  if (checkpoint) {
    return {"战役 " + checkpoint->number(), [] { openModule(ModuleType::AnyCheckpoint); }};
  }
  return {"战役", [] { openModule(ModuleType::Campaign); }};
}
