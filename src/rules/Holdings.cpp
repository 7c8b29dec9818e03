#include "rules/Holdings.h"

#include <stdexcept>

template struct SectionOf<Garage>;
template struct SectionOf<Depot>;
template struct SectionOf<Armoury>;

namespace {

template <class Key>
int64_t amountIn(const std::map<Key, int64_t>& held, int id) {
  const auto found = held.find(Key{id});
  return found == held.end() ? 0 : found->second;
}

}  // namespace

int64_t amountOf(const Player& player, AwardType type, int id, Time now) {
  if (isResource(type)) return amountOf(player, type, now);
  switch (type) {
    case AwardType::Item:
      return amountIn(player.get<Depot>().items, id);
    case AwardType::EquipFragment:
      return amountIn(player.get<Armoury>().fragments, id);
    case AwardType::AttackAlloy:
    case AwardType::DefenceAlloy:
    case AwardType::HpAlloy: {
      const auto& alloys = player.get<Armoury>().alloys;
      const auto kind = alloys.find(type);
      return kind == alloys.end() ? 0 : amountIn(kind->second, id);
    }
    default:
      throw std::logic_error("single pieces can't be a price");
  }
}

std::optional<Refusal> whyNotPay(const Player& player, const AwardList& price, Time now) {
  for (const auto& [num, type, id] : price) {
    if (amountOf(player, type, id, now) < num) return shortOf(type);
  }
  return std::nullopt;
}
