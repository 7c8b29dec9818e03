#include "rules/Commander.h"
#include "rules/Tally.h"
#include "rules/event/Assembly.h"
#include "rules/event/EnergyGathering.h"
#include "rules/event/IronMineDig.h"
#include "rules/event/LuckyCat.h"
#include "rules/event/RechargeEvents.h"
#include "rules/event/Treasury.h"

const TimedEvent luckyCat{"lucky_cat"};
const TimedEvent assembly{"assembly", {Act::SpentEnergy}};
const TimedEvent energyGathering{"junengpinhe", {Act::SpentEnergy}};
const TimedEvent treasury{"pendrask_treasury", {Act::Recharged}};
const TimedEvent ironMineDig{"iron_mine_dig"};

namespace {

struct MergeNeed {
  static constexpr const char* table = "junengpinhe_need";
  int id = 0;
  int64_t need = 0;
  static MergeNeed read(const Record& r) { return {r.id(), r.integer<int64_t>("need")}; }
};

}  // namespace

std::optional<Refusal> whyNotTakeChance(const Tables& tables, const Player& player, Time now) {
  const auto run = luckyCat.run(tables, player, now);
  if (!run) return eventOver;
  const auto& chances = tables.of<LuckyChance>().rows();
  const auto next = static_cast<size_t>(stateOf<LuckyCat>(player, *run).taken);
  if (next >= chances.size()) return attemptsUsedUp;
  if (player.get<Commander>().vip < chances[next].vip) return moreForVips;
  return std::nullopt;
}

int64_t assemblyEnergy(const Player& player, const EventRun& run) {
  return tallyOf(player).since(run, assembly, Act::SpentEnergy) -
         stateOf<Assembly>(player, run).energy;
}

int64_t energyOfMerge(const Tables& tables) {
  return tables.of<MergeNeed>().at(1).need;
}

int64_t gatheredEnergy(const Tables& tables, const Player& player, const EventRun& run) {
  const int64_t spent = tallyOf(player).since(run, energyGathering, Act::SpentEnergy);
  return spent / energyToGatherOne -
         stateOf<JuNengPinHeModel>(player, run).merges * energyOfMerge(tables);
}

TreasuryPlan TreasuryPlan::read(const Record& r) {
  return {.id = r.id(),
          .name = r.text("name"),
          .price = r.integer<int64_t>("cash") * diamondsPerYuan,
          .part = r.integer<int64_t>("num")};
}

int64_t investable(const Player& player, const EventRun& run) {
  return tallyOf(player).since(run, treasury, Act::Recharged) -
         stateOf<PendraskTreasuryModel>(player, run).invested;
}

IronMine IronMine::read(const Record& r) {
  IronMine mine{.id = r.id(), .price = r.integer<int64_t>("price")};
  for (int i = 0; i < digOutcomes; ++i)
    mine.weights[size_t(i)] = r.integer("weight" + std::to_string(i + 1));
  return mine;
}

AwardEntry IronMine::find(int outcome) const {
  constexpr AwardEntry kUsual[] = {
      {15, AwardType::BlueIron, 0}, {9, AwardType::PurpleIron, 0}, {15, AwardType::OrangeIron, 0}};
  constexpr std::array<int64_t, digOutcomes> kPercent{500, 300, 250, 200, 150, 100, 80, 65, 50, 35};
  AwardEntry found = kUsual[id - 1];
  found.num = (found.num * kPercent[size_t(outcome) - 1] + 99) / 100;
  return found;
}

IronMineDoubling IronMineDoubling::read(const Record& r) {
  IronMineDoubling doubling{.id = r.id()};
  for (int i = 0; i < mostDoublings; ++i) {
    const std::string number = std::to_string(i + 1);
    doubling.prices[size_t(i)] = r.integer<int64_t>("price" + number);
    doubling.chances[size_t(i)] = r.integer("weight" + number);
  }
  return doubling;
}
