#include "rules/garage/TankSet.h"

#include <algorithm>

#include "rules/Commander.h"
#include "rules/Holdings.h"
#include "rules/Tally.h"
#include "rules/TankModel.h"
#include "rules/Unlocks.h"
#include "rules/data/Tables.h"
#include "rules/garage/CrewKind.h"

template class Table<TankSet>;

namespace {

bool isCatalogueOpen(const Tables& tables, const Player& player) {
  return isOpen(tables, "achievement", player.get<Commander>().level);
}

}  // namespace

TankSet TankSet::read(const Record& r) {
  TankSet set{.id = r.id<SetId>(), .name = r.text("name"), .place = r.integer("order")};
  for (int i = 1; i <= 6; ++i) {
    if (const auto tank = r.findInteger<TankId>("tank" + std::to_string(i))) {
      set.tanks.push_back(*tank);
    }
  }
  return set;
}

SetStar SetStar::read(const Record& r) {
  SetStar star{.id = std::string(r.key()),
               .bonuses = {},
               .next = {r.integer<int64_t>("up_val"), r.integer<AwardType>("up_type"), 0}};
  for (size_t i = 0; i < star.bonuses.size(); ++i) {
    const std::string slot = "shuxing" + std::to_string(i + 1);
    star.bonuses[i] = {r.integer<AttributeType>(slot + "_type"), r.integer<int64_t>(slot + "_val")};
  }
  return star;
}

Attributes SetStar::sum() const {
  Attributes sum;
  for (const Bonus& bonus : bonuses) {
    if (bonus.type != AttributeType::None) sum[bonus.type] += bonus.amount;
  }
  return sum;
}

const char* nameOfStar(int star) {
  static constexpr std::array names = {"未达成", "初级", "中级", "高级", "精英", "传奇"};
  return names.at(static_cast<size_t>(star));
}

int starOf(const Player& player, SetId set) {
  const auto& stars = player.get<SetStars>().stars;
  const auto star = stars.find(set);
  return star == stars.end() ? 0 : star->second;
}

int tanksHad(const Player& player, const TankSet& set) {
  return static_cast<int>(
      std::ranges::count_if(set.tanks, [&](TankId tank) { return hadTank(player, tank); }));
}

AwardList priceOfStar(const Tables& tables, const Player& player, SetId set) {
  const int star = starOf(player, set);
  if (star == 0 || star == highestSetStar) return {};
  return {tables.of<SetStar>().at(SetStar::key(set, star)).next};
}

std::optional<Refusal> whyNotRaiseSet(const Tables& tables, const Player& player, SetId id,
                                      Time now) {
  if (!isCatalogueOpen(tables, player)) return featureClosed;
  const TankSet* set = tables.of<TankSet>().find(id);
  if (!set) return setIncomplete;
  const int star = starOf(player, id);
  if (star == 0 && tanksHad(player, *set) < static_cast<int>(set->tanks.size())) {
    return setIncomplete;
  }
  if (star == highestSetStar) return setAtItsTop;
  return whyNotPay(player, priceOfStar(tables, player, id), now);
}

Attributes setBonus(const Tables& tables, const Player& player, TankId) {
  Attributes sum;
  for (const auto& [set, star] : player.get<SetStars>().stars) {
    sum += tables.of<SetStar>().at(SetStar::key(set, star)).sum();
  }
  return sum;
}

Attributes catalogueBonus(const Tables& tables, const Player& player, TankId) {
  Attributes sum;
  if (!isCatalogueOpen(tables, player)) return sum;
  // Asked for every tank of every fight.
  const auto& had = player.get<Collection>().tanks;
  const auto& owned = player.get<Garage>().tanks;
  for (const TankModel& tank : tables.of<TankModel>()) {
    if (!had.contains(tank.id) && !owned.contains(tank.id)) continue;
    sum[tank.catalogueType] += tank.catalogueAmount;
  }
  return sum;
}

Attributes crewCatalogueBonus(const Tables& tables, const Player& player, TankId) {
  Attributes sum;
  if (!isCatalogueOpen(tables, player)) return sum;
  for (const CrewId member : player.get<Barracks>().known) {
    const CrewKind& kind = tables.of<CrewKind>().at(member);
    if (kind.catalogueType != AttributeType::None) {
      sum[kind.catalogueType] += kind.catalogueAmount;
    }
  }
  return sum;
}
