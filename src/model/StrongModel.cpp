#include "model/StrongModel.h"

#include <algorithm>
#include <tuple>

#include "manager/Game.h"
#include "model/GarageModel.h"
#include "rules/Unlocks.h"
#include "rules/battle/BattleAdvice.h"
#include "rules/campaign/Campaign.h"
#include "rules/garage/Odds.h"
#include "rules/garage/PowerLeft.h"
#include "rules/garage/TankStrength.h"
#include "utils/AwardUtils.h"
#include "utils/NumberText.h"
#include "view/Entrance.h"

namespace {

constexpr size_t kLeast = 3;              // so many ways are always named
constexpr double kWorthwhile = 0.01;      // of the formation's power
constexpr double kTrouble = 10;           // what going there and doing it costs, in diamonds
constexpr double kSilverOfDiamond = 300;  // for each level of the commander

std::vector<std::pair<ModuleType, Advice::Give>>& advisers() {
  static std::vector<std::pair<ModuleType, Advice::Give>> all;
  return all;
}

bool isOpen(ModuleType module) {
  const Unlock* unlock = unlockOf(tables(), module);
  return !unlock || unlock->isOpen(user().commander().level);
}

// All else has no other use.
bool isSaved(const AwardEntry& entry) {
  return entry.type == AwardType::Silver || entry.type == AwardType::Diamond;
}

}  // namespace

std::string pictureOfWay(ModuleType module) {
  return "Resources/battle/way_" + std::to_string(int(module)) + ".png";
}

const Checkpoint* nextBattle() {
  return tables().of<Checkpoint>().find(
      CheckpointId{int(user().get<CampaignProgress>().cleared) + 1});
}

Formation enemyOf(const Checkpoint& battle) {
  return formationOf(tables().of<Monster>(), battle.enemies);
}

const Checkpoint* wallAhead() {
  const Checkpoint* checkpoint = nextBattle();
  if (!checkpoint) return nullptr;
  const Formation own = formationOf(tables(), user().player());
  return winsMostly(tables(), own, enemyOf(*checkpoint)) ? nullptr : checkpoint;
}

// Each tank that grows shifts a little, up or down, what the fight takes. Whoever works towards a
// goal keeps it until it is reached, or what also counts besides power has brought it far closer.
int64_t powerMissing(const Formation& own, const Formation& enemy) {
  const int64_t missing = powerMissing(tables(), own, enemy);
  if (missing == 0) return 0;
  std::vector<int64_t> fight{powerLeft(enemy)};
  for (const auto& tank : own) {
    fight.push_back(tank ? int64_t(tank->tank) : 0);
    fight.push_back(tank ? tank->lostHp : 0);
  }
  static std::map<std::vector<int64_t>, int64_t> goals;
  int64_t& goal = goals[fight];
  const int64_t power = fightPower(own);
  if (goal <= power || goal - power > 2 * missing) goal = power + missing;
  return goal - power;
}

// Rounded down: what isn't quite good odds mustn't look like them.
std::string chanceText(double odds) {
  constexpr int kStep = 5;
  const int rounded = int(odds) / kStep * kStep;
  return rounded == 0 ? "" : "胜算约" + std::to_string(std::min(rounded, 100 - kStep)) + "%";
}

std::string oddsText(double odds) {
  const std::string chance = chanceText(odds);
  return chance.empty() ? "胜算渺茫" : chance;
}

std::string chanceText(const Formation& own, const Formation& enemy) {
  return chanceText(oddsOf(tables(), own, enemy));
}

std::string riskText(const Formation& own, const Formation& enemy) {
  const double odds = oddsOf(tables(), own, enemy);
  return odds == 100 ? "" : chanceText(odds);
}

void Improvement::go() const {
  if (!place) return openModule(module, tank);
  if (!mayEnter(module)) return;
  moduleOpened()(module);
  place();
}

std::string Improvement::gainText() const {
  if (gain <= 0) return "";
  return (isSum && priceText().empty() ? "合计战力+" : "战力+") + shortNumber(gain);
}

std::string Improvement::priceText() const {
  std::string text;
  for (const AwardEntry& entry : price) {
    if (isSaved(entry)) text += shortNumber(entry.num) + lookOf(entry).name;
  }
  return text.empty() || !isSum ? text : "合计" + text;
}

std::string Improvement::termsText() const {
  std::string terms = extent;
  const auto add = [&](const std::string& term) {
    if (!term.empty()) terms += (terms.empty() ? "" : "，") + term;
  };
  add(priceText());
  if (wait > 0) add(std::to_string(wait / hours(1)) + "小时");
  return terms;
}

Advice::Advice(ModuleType module, Give give) {
  advisers().emplace_back(module, give);
}

Advisor::Advisor(const std::optional<TankPlaces>& team, const Formation* enemy)
    : team_(team),
      trial_(tables(), user().player(), user().now()),
      power_(fightPower(formation())),
      // Where the player wins already, all would.
      enemy_(enemy && oddsOf(tables(), formation(), *enemy) < goodOdds ? enemy : nullptr) {}

std::vector<TankId> Advisor::tanks() const {
  if (!team_) return fieldedTanks();
  std::vector<TankId> tanks(team_->begin(), team_->end());
  std::erase(tanks, TankId{});
  return tanks;
}

bool Advisor::lacksTanks() const {
  return !team_ && user().get<Garage>().tanks.size() < formationSlots;
}

Formation Advisor::formation() {
  return team_ ? formationOf(tables(), trial_.player(), *team_) : trial_.formation();
}

bool Advisor::offer(Improvement way, const std::function<void(Trial&)>& change) {
  change(trial_);
  way.after = formation();
  way.gain = fightPower(*way.after) - power_;
  way.price = trial_.paid();
  way.isSum = trial_.payments() > 1;
  trial_.undo();
  if (way.gain <= 0) return false;
  way.wins = enemy_ && way.wait == 0 && oddsOf(tables(), *way.after, *enemy_) >= goodOdds;
  add(std::move(way), double(way.gain));
  return true;
}

void Advisor::suggest(Improvement way, int thousandths) {
  add(std::move(way), double(power_) * thousandths / 1000);
}

void Advisor::lead(Improvement way) {
  way.isAtHand = false;
  add(std::move(way), 0);
}

// In diamonds. An hour of training costs one if one doesn't wait.
double Advisor::costOf(const Improvement& way) const {
  double cost = kTrouble + double(way.wait) / hours(1);
  for (const AwardEntry& entry : way.price) {
    if (entry.type == AwardType::Diamond) cost += double(entry.num);
    if (entry.type == AwardType::Silver)
      cost += double(entry.num) / kSilverOfDiamond / user().commander().level;
  }
  return cost;
}

void Advisor::add(Improvement way, double gain) {
  way.module = module_;
  way.isWorthwhile = way.wins || (gain > 0 && gain >= kWorthwhile * double(power_));
  // What wins the fight needn't bring more.
  const double worth = (way.wins ? 1 : gain) / costOf(way);
  const auto same =
      std::ranges::find_if(found_, [&](const Found& other) { return other.way.name == way.name; });
  if (same == found_.end())
    found_.push_back({std::move(way), worth});
  else if (std::tuple(way.wins, worth, way.gain) >
           std::tuple(same->way.wins, same->worth, same->way.gain))
    *same = {std::move(way), worth};
}

std::vector<Improvement> improvements(const std::optional<TankPlaces>& team,
                                      const Formation* enemy) {
  Advisor advisor(team, enemy);
  for (const auto& [module, give] : advisers()) {
    advisor.module_ = module;
    const bool isElsewhere = team && module == ModuleType::Formation;
    if (isOpen(module) && !isElsewhere) give(advisor);
  }
  // Files are put together in any order.
  std::ranges::sort(advisor.found_, [](const auto& a, const auto& b) {
    return std::tuple(b.way.isAtHand, b.way.wins, b.worth, b.way.gain, int(a.way.module)) <
           std::tuple(a.way.isAtHand, a.way.wins, a.worth, a.way.gain, int(b.way.module));
  });
  std::vector<Improvement> ways;
  for (auto& found : advisor.found_) ways.push_back(std::move(found.way));
  // What has to wait, so that there are always some.
  for (const auto& way : adviceFor(tables(), user().commander().level).ways) {
    if (ways.size() >= kLeast || !isOpen(way.module) ||
        std::ranges::count(ways, way.module, &Improvement::module) > 0) {
      continue;
    }
    ways.push_back({.name = way.name,
                    .line = "备齐所需的物资，就能继续提升",
                    .module = way.module,
                    .isAtHand = false});
  }
  return ways;
}
