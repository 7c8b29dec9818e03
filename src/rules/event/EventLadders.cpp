#include "rules/Commander.h"
#include "rules/Tally.h"
#include "rules/TankModel.h"
#include "rules/campaign/Campaign.h"
#include "rules/event/AchieveShare.h"
#include "rules/event/EventRefusals.h"
#include "rules/event/Milestone.h"
#include "rules/garage/TankStrength.h"
#include "rules/modes/GoldBunker.h"

namespace {

const TimedEvent midAutumn{"mid_autumn", {Act::RecruitedOnLine}};
const Ladder<Milestone> midAutumnAwards{
    {.name = "mid_autumn", .table = "mid_autumn", .event = &midAutumn, .notEarned = goalNotReached},
    countOf(Act::RecruitedOnLine, midAutumn)};

}  // namespace

const TimedEvent achieveShare{"achieve_share"};

ShareMilestone ShareMilestone::read(const Record& r) {
  return {.id = r.id(),
          .sort = r.integer("sort"),
          .kind = r.integer<Kind>("type"),
          .need = r.integer<int64_t>("arg"),
          .title = r.text("title"),
          .desc = r.text("desc"),
          .message = r.text("message"),
          .award = r.awards("award")};
}

bool ShareMilestone::isReached(const Tables& tables, const Player& player) const {
  switch (kind) {
    case Kind::Level:
      return player.get<Commander>().level >= need;
    case Kind::OrangeTank:
      return std::ranges::any_of(tables.of<TankModel>(), [&](const TankModel& tank) {
        return tank.quality >= QualityType::Orange && hadTank(player, tank.id);
      });
    case Kind::Power:
      return fightPower(formationOf(tables, player)) >= need;
    case Kind::ArenaPlace: {
      const int64_t best = tallyOf(player).best(Act::ReachedArenaPlace);
      return best > 0 && best <= need;
    }
    case Kind::Checkpoint:
      return static_cast<int64_t>(player.get<CampaignProgress>().cleared) >= need;
    case Kind::BunkerFloor:
      return player.get<GoldBunker>().deepest >= need;
  }
  return false;
}

// Each pays once for good, though the event comes again.
const Ladder<ShareMilestone> shareMilestones{
    {.name = "achieve_share", .notEarned = goalNotReached},
    [](const Tables& tables, const Player& player, const ShareMilestone& row, Time now) {
      return Progress{achieveShare.run(tables, player, now) && row.isReached(tables, player)};
    }};
