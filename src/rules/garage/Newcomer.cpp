#include "rules/garage/Newcomer.h"

#include <algorithm>
#include <vector>

#include "rules/garage/Equipment.h"
#include "rules/garage/TankStrength.h"
#include "rules/garage/Training.h"

namespace {

constexpr int64_t worthIt = 105;  // per cent of the weaker one's power
constexpr int farBehind = 5;      // levels

int highestLevel(const Player& player, TankId leaving = {}) {
  const auto& [tanks, formation] = player.get<Garage>();
  int highest = 1;
  for (const TankId tank : formation) {
    if (tank != TankId{} && tank != leaving) highest = std::max(highest, tanks.at(tank).level);
  }
  return highest;
}

int64_t powerOf(const Tables& tables, const Player& player, TankId tank) {
  return fightPower(attributesOf(tables, player, tank));
}

// The tank once it has had the cards that it needs, of those that others leave.
OwnedTank taught(const Player& player, TankId tank, TankId instead = {}, int spent = 0) {
  OwnedTank state = player.get<Garage>().tanks.at(tank);
  const int64_t left = amountOf(player, AwardType::TankExpCard, 0, 0) - spent;
  const int64_t cards = std::min<int64_t>(cardsToCatchUp(player, tank, instead), left);
  gainExp(player, state, cards * expPerCard);
  return state;
}

// Once it has learned, with the other one's equipment and crew.
int64_t powerInstead(const Tables& tables, const Player& player, TankId tank, TankId other,
                     int spent = 0) {
  const OwnedTank state = taught(player, tank, other, spent);
  return fightPower(attributesWith(tables, player, tank, state, other));
}

// What the tank itself is worth, at the level of the best trained and in the same equipment: by
// this measure a tank that was replaced isn't the better one again.
int64_t worthOf(const Tables& tables, const Player& player, TankId tank) {
  const auto& [tanks, formation] = player.get<Garage>();
  OwnedTank state = tanks.at(tank);
  state.level = highestLevel(player);
  const TankId outfit = *std::ranges::find_if(formation, [](TankId id) { return id != TankId{}; });
  return fightPower(attributesWith(tables, player, tank, state, outfit));
}

bool isBare(const Tables& tables, const Player& player, TankId tank) {
  const Outfit none{};
  return outfitOf(tables, player, tank) == none && bestOutfit(tables, player, tank) != none;
}

// Whether the tank has learned far less than others, and cards could end that.
bool isFarBehind(const Player& player, TankId id) {
  const OwnedTank& tank = player.get<Garage>().tanks.at(id);
  return !slotOf(player, id) &&
         tank.level + farBehind <= std::min(highestLevel(player), levelCapOf(player, tank));
}

struct Candidate {
  TankId tank{};
  int64_t worth = 0;
  int64_t power = 0;  // today, of those in the formation
};

// Whether it is worth more than the other one, and stronger in its place.
bool isBetter(const Tables& tables, const Player& player, const Candidate& one,
              const Candidate& other, int spent = 0) {
  return one.worth * 100 > other.worth * worthIt &&
         powerInstead(tables, player, one.tank, other.tank, spent) * 100 > other.power * worthIt;
}

// From the bench, in place of the one with the least power today. A tank that would be offered
// again at once, for another place and with the cards that are left, keeps its own.
std::optional<Newcomer> findBetter(const Tables& tables, const Player& player) {
  const auto& [tanks, formation] = player.get<Garage>();
  std::vector<Candidate> fielded, bench;
  for (const TankId tank : formation) {
    if (tank == TankId{}) continue;
    fielded.push_back({tank, worthOf(tables, player, tank), powerOf(tables, player, tank)});
  }
  if (fielded.empty()) return std::nullopt;
  for (const auto& [tank, state] : tanks) {
    if (std::ranges::find(formation, tank) != formation.end()) continue;
    bench.push_back({tank, worthOf(tables, player, tank)});
  }
  std::ranges::sort(fielded, {}, &Candidate::power);
  for (const Candidate& weak : fielded) {
    TankId best{};
    int64_t most = 0;
    for (const Candidate& one : bench) {
      if (!isBetter(tables, player, one, weak)) continue;
      const int64_t power = powerInstead(tables, player, one.tank, weak.tank);
      if (power > most) best = one.tank, most = power;
    }
    if (best == TankId{}) continue;
    const int cards = cardsToCatchUp(player, best, weak.tank);
    const bool wouldReturn = std::ranges::any_of(fielded, [&](const Candidate& other) {
      return isBetter(tables, player, weak, other, cards);
    });
    if (wouldReturn) continue;
    return Newcomer{.tank = best,
                    .instead = weak.tank,
                    .isBare = isBare(tables, player, weak.tank),
                    .cards = cards};
  }
  return std::nullopt;
}

// In the formation. The best one comes first: it gets the best pieces, and the cards are saved
// until they are enough for it.
std::optional<Newcomer> findUnready(const Tables& tables, const Player& player) {
  const auto bestOf = [&](const auto& isUnready) {
    TankId best{};
    int64_t most = 0;
    for (const TankId tank : player.get<Garage>().formation) {
      if (tank == TankId{} || !isUnready(tank)) continue;
      const int64_t worth = worthOf(tables, player, tank);
      if (worth > most) best = tank, most = worth;
    }
    return best;
  };
  const TankId bare = bestOf([&](TankId tank) { return isBare(tables, player, tank); });
  if (bare != TankId{}) return Newcomer{.tank = bare, .isBare = true};
  const TankId behind = bestOf([&](TankId tank) { return isFarBehind(player, tank); });
  if (behind == TankId{}) return std::nullopt;
  const OwnedTank state = taught(player, behind);
  if (state.level < std::min(highestLevel(player), levelCapOf(player, state))) return std::nullopt;
  return Newcomer{.tank = behind, .cards = cardsToCatchUp(player, behind)};
}

}  // namespace

int cardsToCatchUp(const Player& player, TankId id, TankId instead) {
  if (slotOf(player, id)) return 0;  // a tank in a lesson takes no cards
  const OwnedTank& tank = player.get<Garage>().tanks.at(id);
  const int highest =
      std::min(std::max(tank.level, highestLevel(player, instead)), levelCapOf(player, tank));
  int64_t exp = tank.level < highest ? -tank.exp : 0;
  for (int level = tank.level; level < highest; ++level) exp += expToNext(level);
  const int64_t cards = (std::max<int64_t>(0, exp) + expPerCard - 1) / expPerCard;
  const int64_t owned = amountOf(player, AwardType::TankExpCard, 0, 0);
  if (cards <= owned) return int(cards);
  OwnedTank grown = tank;
  gainExp(player, grown, owned * expPerCard);
  if (grown.level == tank.level) return 0;
  return int(owned - grown.exp / expPerCard);  // the others would only begin a further level
}

TankId surpassedBy(const Tables& tables, const Player& player, TankId tank) {
  const int64_t worth = worthOf(tables, player, tank);
  TankId weakest{};
  int64_t least = 0;
  for (const TankId other : player.get<Garage>().formation) {
    if (other == tank) return {};
    if (other == TankId{} || worth * 100 <= worthOf(tables, player, other) * worthIt) continue;
    const int64_t power = powerOf(tables, player, other);
    if (weakest == TankId{} || power < least) weakest = other, least = power;
  }
  return weakest;
}

std::optional<Newcomer> findNewcomer(const Tables& tables, const Player& player) {
  const auto better = findBetter(tables, player);
  return better ? better : findUnready(tables, player);
}
