/*
 * Manages crew members: drawing them, seating them in tanks, raising them, and finding the best or
 * the dispensable ones. A member stores its kind, its experience and its tank; level and
 * attributes are derived from these and the tables each time. The tank is kept with the member
 * alone, so crewOf and crewBonus search the whole barracks, and a TankId{} there means the member
 * is idle. The whyNot functions and the searches change nothing; seat is what moves members.
 */
#include "rules/garage/Crew.h"

#include <algorithm>
#include <limits>

#include "rules/Commander.h"
#include "rules/Unlocks.h"
#include "rules/data/Tables.h"
#include "rules/garage/TankStrength.h"

namespace {

constexpr int64_t growthPerLevel = 40;  // thousandths of the initial bonus with each level

const CrewKind& kindOf(const Tables& tables, const OwnedCrew& member) {
  return tables.of<CrewKind>().at(member.kind);
}

bool isCrewOpen(const Tables& tables, const Player& player) {
  return isOpen(tables, "passenger", player.get<Commander>().level);
}

}  // namespace

// Ten recruits cost 100,000 silver, ten from the other pool 600 diamonds.
AwardEntry crewPrice(CrewPool pool, int count) {
  return pool == CrewPool::Recruits ? AwardEntry{10'000 * int64_t{count}, AwardType::Silver}
                                    : AwardEntry{60 * int64_t{count}, AwardType::Diamond};
}

std::optional<Refusal> whyNotDrawCrew(const Tables& tables, const Player& player, CrewPool pool,
                                      int count, Time now) {
  if (!isCrewOpen(tables, player)) return featureClosed;
  // There must be room for the whole draw, so one that would fit only in part is refused.
  if (player.get<Barracks>().crew.size() + static_cast<size_t>(count) > barracksRoom) {
    return barracksFull;
  }
  return whyNotPay(player, {crewPrice(pool, count)}, now);
}

int levelOf(const Tables& tables, const OwnedCrew& member) {
  return crewLevel(tables, kindOf(tables, member), member.exp).id;
}

// Only attack, defence and hp grow; the rest of the initial bonus is the same at every level.
// Level 1 gives the initial values, and level 2 turns 55 into 55 * 1040 / 1000 = 57, with the
// fraction cut off.
Attributes attributesAt(const CrewKind& kind, int level) {
  Attributes sum = kind.initial;
  for (const auto type : {AttributeType::Attack, AttributeType::Defence, AttributeType::Hp}) {
    sum[type] = sum[type] * (1000 + growthPerLevel * (level - 1)) / 1000;
  }
  return sum;
}

Attributes attributesOf(const Tables& tables, const OwnedCrew& member) {
  return attributesAt(kindOf(tables, member), levelOf(tables, member));
}

CrewSeats crewOf(const Tables& tables, const Player& player, TankId tank) {
  CrewSeats seats{};
  // Idle members have this tank too and would otherwise appear to sit in it.
  if (tank == TankId{}) return seats;
  for (const auto& [id, member] : player.get<Barracks>().crew) {
    if (member.tank == tank) seats[seatOf(kindOf(tables, member).position)] = id;
  }
  return seats;
}

Attributes crewBonus(const Tables& tables, const Player& player, TankId tank) {
  Attributes sum;
  for (const auto& [id, member] : player.get<Barracks>().crew) {
    if (member.tank == tank) sum += attributesOf(tables, member);
  }
  return sum;
}

// Starts from the present crew and replaces a member only by a strictly stronger one, so ties
// cause no change. Nothing is moved; the result is a proposal.
CrewSeats bestCrew(const Tables& tables, const Player& player, TankId tank) {
  const Barracks& barracks = player.get<Barracks>();
  const auto& formation = player.get<Garage>().formation;
  const auto powerOf = [&](PieceId id) {
    return id == PieceId{} ? 0 : fightPower(attributesOf(tables, barracks.crew.at(id)));
  };
  CrewSeats best = crewOf(tables, player, tank);
  for (const auto& [id, member] : barracks.crew) {
    const CrewPosition position = kindOf(tables, member).position;
    // Members of other tanks in the formation are left alone, but those in tanks outside it may be
    // taken away.
    const bool taken = member.tank != TankId{} && member.tank != tank &&
                       std::ranges::find(formation, member.tank) != formation.end();
    if (taken || position == CrewPosition::Trainee) continue;
    PieceId& seat = best[seatOf(position)];
    if (powerOf(id) > powerOf(seat)) seat = id;
  }
  return best;
}

std::optional<Refusal> whyNotServe(const Tables& tables, const Player& player, PieceId id) {
  if (!isCrewOpen(tables, player)) return featureClosed;
  const auto& crew = player.get<Barracks>().crew;
  const auto member = crew.find(id);
  if (member == crew.end()) return crewNotOwned;
  const bool isTrainee = kindOf(tables, member->second).position == CrewPosition::Trainee;
  return isTrainee ? std::optional(traineesDontServe) : std::nullopt;
}

// Swaps places: whoever holds this position in the tank gets the newcomer's former tank, or
// becomes idle if there was none. Moving a member from tank 7 to tank 9 sends the one in 9 to 7,
// so neither tank ends up with two for one position.
void seat(const Tables& tables, Barracks& barracks, PieceId id, TankId tank) {
  OwnedCrew& member = barracks.crew.at(id);
  const CrewPosition position = kindOf(tables, member).position;
  for (auto& [other, sitting] : barracks.crew) {
    if (sitting.tank == tank && kindOf(tables, sitting).position == position) {
      sitting.tank = member.tank;
    }
  }
  // Must come after the loop, which still needs the old tank for the swap.
  member.tank = tank;
}

// Counts what the kind brings from the start as well as what the member has gained.
int64_t expOf(const Tables& tables, const OwnedCrew& member) {
  return kindOf(tables, member).exp + member.exp;
}

std::optional<Refusal> whyNotRaiseCrew(const Tables& tables, const Player& player, PieceId id,
                                       const std::set<PieceId>& spent) {
  // Also makes sure that the member exists, which the lookups by id below rely on.
  if (const auto no = whyNotServe(tables, player, id)) return no;
  const auto& crew = player.get<Barracks>().crew;
  // Takes the last row as the highest level, so the rows have to be in ascending order.
  if (levelOf(tables, crew.at(id)) >= tables.of<CrewLevel>().rows().back().id) return crewAtTheCap;
  if (spent.empty()) return crewNotOwned;
  // A set can't name anyone twice, so each member is spent once. The one being raised can't be
  // spent, nor can anyone who sits in a tank, even one outside the formation.
  for (const PieceId other : spent) {
    const auto place = crew.find(other);
    if (place == crew.end() || other == id) return crewNotOwned;
    if (place->second.tank != TankId{}) return crewOnDuty;
  }
  return std::nullopt;
}

// Lists idle members who beat nobody serving in the formation, neither now nor by their kind. They
// fit the terms whyNotRaiseCrew sets for those spent on `without`.
std::vector<PieceId> spareCrew(const Tables& tables, const Player& player, PieceId without) {
  const auto& crew = player.get<Barracks>().crew;
  // A member's power now and that of their kind, which tells what they can become.
  struct Worth {
    int64_t now = 0, kind = 0;
  };
  const auto worthOf = [&](const OwnedCrew& member) {
    return Worth{fightPower(attributesOf(tables, member)),
                 fightPower(kindOf(tables, member).initial)};
  };
  // The least of those who serve in the formation, by seat.
  std::array<Worth, crewSeats> least;
  // Starts at the maximum so that any real value is lower. With no tank in the formation it stays
  // there, and every idle member is spare.
  least.fill({std::numeric_limits<int64_t>::max(), std::numeric_limits<int64_t>::max()});
  for (const TankId tank : player.get<Garage>().formation) {
    // An empty place would otherwise count as a tank with no crew and pull every seat's least down
    // to 0.
    if (tank == TankId{}) continue;
    const CrewSeats seats = crewOf(tables, player, tank);
    for (size_t seat = 0; seat < seats.size(); ++seat) {
      // A free seat counts as 0, so anyone with some power who could fill it is kept.
      const Worth worth = seats[seat] == PieceId{} ? Worth{} : worthOf(crew.at(seats[seat]));
      // The two minimums are taken separately and may come from different members: 300 now with
      // kind 100, and 200 with kind 150, give 200 and 100.
      least[seat] = {std::min(least[seat].now, worth.now), std::min(least[seat].kind, worth.kind)};
    }
  }
  std::vector<PieceId> spare;
  for (const auto& [id, member] : crew) {
    if (id == without || member.tank != TankId{}) continue;
    const CrewPosition position = kindOf(tables, member).position;
    bool isSpare = position == CrewPosition::Trainee;
    if (!isSpare) {
      const Worth worth = worthOf(member), served = least[seatOf(position)];
      // Against a least of 200 and 100, a member with 180 and 120 is kept for what they can
      // become, while one with 150 and 100 is spare.
      isSpare = worth.now <= served.now && worth.kind <= served.kind;
    }
    if (isSpare) spare.push_back(id);
  }
  return spare;
}
