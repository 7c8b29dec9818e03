/*
 * Sets up an event whose tasks, logins and recharges are measured by three ladders and whose shop
 * sells goods from two tables. The event names the acts it counts, and each measure asks the tally
 * for one of them since the run began. Tasks pass through progressOf, which picks the act by the
 * task's kind; the milestone ladders get their measure from countOf.
 */
#include "rules/event/MilitarySupply.h"

#include "rules/Offer.h"
#include "rules/Tally.h"
#include "rules/event/EventRefusals.h"
#include "rules/event/Milestone.h"

// The acts that progressOf and the milestone ladders ask for. A new kind of task that counts
// another act needs it in this list too.
const TimedEvent militarySupply{
    "military_supply",
    {Act::LoggedIn, Act::Recharged, Act::FoughtClassic, Act::FinishedExpedition, Act::HarvestedMine,
     Act::PlunderedMine, Act::FoughtCheckpoint, Act::EscortedLegion, Act::BoostedAtWorldBoss,
     Act::FoughtWorldBoss}};

namespace {

// Lets the Classic tasks ask for the fights of a single play type instead of the sum of all.
const CountedApart byPlayType{Act::FoughtClassic};

struct SupplyTask {
  static constexpr const char* table = "military_supply_task";
  // The values are the numbers in the column `type`. They run on from 1, so a kind put in the
  // middle would shift the ones after it.
  enum class Kind : int {
    Classic = 1,  // of a play type
    Expedition,
    Harvest,
    Plunder,
    Checkpoint,
    Escort,
    BossBoost,
    BossPlace,
  };

  int id = 0;
  Kind kind{};
  // A play type for Classic and the lowest place that still counts for BossPlace; for the others,
  // how often the act must be done.
  int need = 0;  // for some kinds no count
  std::string title;
  ModuleType way{};
  AwardList award;

  static SupplyTask read(const Record& r) {
    return {.id = r.id(),
            .kind = r.integer<Kind>("type"),
            .need = r.integer("arg"),
            .title = r.text("content"),
            .way = r.integer<ModuleType>("view_id"),
            .award = r.awards("award")};
  }
};

// Gives empty progress when there is no run, and likewise for a number that is not one of the
// kinds.
Progress progressOf(const Tables& tables, const Player& player, const SupplyTask& task, Time now) {
  using Kind = SupplyTask::Kind;
  const auto run = militarySupply.run(tables, player, now);
  if (!run) return {};
  const auto count = [&](Act act) {
    return Progress{tallyOf(player).since(run, militarySupply, act), task.need};
  };
  switch (task.kind) {
    case Kind::Classic:
      // Here `need` selects the play type and is no amount: a single fight of that type completes
      // the task.
      return {tallyOf(player).since(*run, militarySupply, Act::FoughtClassic, task.need) > 0};
    case Kind::Expedition:
      return count(Act::FinishedExpedition);
    case Kind::Harvest:
      return count(Act::HarvestedMine);
    case Kind::Plunder:
      return count(Act::PlunderedMine);
    case Kind::Checkpoint:
      return count(Act::FoughtCheckpoint);
    case Kind::Escort:
      return count(Act::EscortedLegion);
    case Kind::BossBoost:
      return count(Act::BoostedAtWorldBoss);
    case Kind::BossPlace: {
      const int64_t best = tallyOf(player).bestSince(*run, militarySupply, Act::FoughtWorldBoss);
      // A smaller place is better, and 0 must not pass for one. With a need of 10, place 7
      // completes the task, while 12 and 0 do not.
      return {best > 0 && best <= task.need};
    }
  }
  return {};
}

const Ladder<SupplyTask> tasks{
    {.name = "military_supply_task", .event = &militarySupply, .notEarned = goalNotReached},
    progressOf};
const Ladder<Milestone> logins{{.name = "military_supply_login",
                                .table = "military_supply_login",
                                .event = &militarySupply,
                                .notEarned = tooFewDays},
                               countOf(Act::LoggedIn, militarySupply)};
const Ladder<Milestone> recharges{{.name = "military_supply_recharge",
                                   .table = "military_supply_recharge",
                                   .event = &militarySupply,
                                   .notEarned = notRecharged},
                                  countOf(Act::Recharged, militarySupply)};

struct SupplyGoods {
  int id = 0;
  int section = 0;
  std::string title;
  int64_t price = 0;
  int most = 0;
  AwardList award;
  static SupplyGoods read(const Record& r) {
    return {.id = r.id(),
            .section = r.integer("shop_type"),
            .title = r.text("title"),
            .price = r.integer<int64_t>("number"),
            .most = r.integer("num"),
            .award = r.awards("award")};
  }
};

// One row type serves both tables, so each reading has to name the table it wants.
const Tables::Shared<SupplyGoods> goods{"military_supply_shop", "military_supply_discount"};

// Packs for diamonds follow the goods for supply points.
const Shop shop{{.name = "military_supply", .title = "军资商店", .event = &militarySupply},
                [](const ShopVisit& visit) {
                  // Keeps the ids of the two tables apart within one shop: row 3 of the discounts
                  // becomes offer 103. The goods for supply points must therefore keep their ids
                  // at 100 or below.
                  constexpr int packs = 100;
                  std::vector<Offer> offers;
                  const auto sell = [&](const char* table, int first, int group, AwardType coin) {
                    for (const auto& row : visit.tables.of<SupplyGoods>(table)) {
                      // `most` limits the purchases within one run, since the renewal is EachRun.
                      offers.push_back({.id = first + row.id,
                                        .award = row.award,
                                        .price = {{row.price, coin, 0}},
                                        .name = row.title,
                                        .group = group,
                                        .most = row.most,
                                        .renewal = Renewal::EachRun});
                    }
                  };
                  sell("military_supply_shop", 0, 0, AwardType::SupplyPoint);
                  sell("military_supply_discount", packs, 1, AwardType::Diamond);
                  return offers;
                }};

}  // namespace
