#include "server/contest/Duel.h"

#include <algorithm>

#include "rules/garage/Odds.h"
#include "rules/garage/TankStrength.h"
#include "server/DistrictRow.h"
#include "server/battle/Fights.h"

namespace {

constexpr int64_t neighbourCount = 20;  // in the ranking, as possible opponents

// How many of a hundred fights the player wins: a stronger opponent is worth as much on average.
struct Difficulty {
  int points;
  double odds;
};
constexpr Difficulty difficulties[] = {{easyPoints, 80}, {evenPoints, 50}, {hardPoints, 25}};
constexpr double oddsIgnored = 15;
// By a player who has strengthened since, or whose formation is weaker now.
constexpr double oddsGained = 25, oddsLost = 20;
constexpr int64_t growthIgnored = 5;  // per cent
constexpr int tries = 60;

int64_t powerOf(Request& request, PlayerId player) {
  return fightPower(formationOf(request.tables(), request.player(player)));
}

Formation troopsOf(Request& request, const DuelOpponent& opponent, const Formation& own) {
  if (opponent.player != PlayerId{}) return sideOf(request, opponent.player).formation;
  return duelFormation(request.tables(), opponent, own);
}

// A contest of all districts is fought against the others.
bool isFromOwnDistrict(Request& request, const std::string& district) {
  return district == districtName(request.tables(), request.districtNumber());
}

// Players near the player's own place.
std::vector<DuelOpponent> neighbours(Request& request, const Ranking& ranking) {
  std::vector<DuelOpponent> people;
  const int64_t own = ranking.placeOf(request, request.playerId()).value_or(1);
  const int64_t from = std::max<int64_t>(1, own - neighbourCount / 2);
  for (const RankRow& row : ranking.rows(request, from, neighbourCount)) {
    if (row.player == PlayerId{} || row.player == request.playerId()) continue;
    if (ranking.terms().allDistricts && isFromOwnDistrict(request, row.district)) continue;
    people.push_back({.player = row.player,
                      .name = row.name,
                      .head = row.head,
                      .level = row.level,
                      .power = powerOf(request, row.player),
                      .district = row.district});
  }
  return people;
}

double oddsAgainst(Request& request, const DuelOpponent& opponent) {
  const Formation own = sideOf(request, request.playerId()).formation;
  return oddsOf(request.tables(), own, troopsOf(request, opponent, own), tries);
}

// Somebody made up who is as hard to beat.
DuelOpponent stranger(Request& request, const Ranking& ranking, double odds) {
  uint64_t number = request.random().next();
  if (ranking.terms().allDistricts &&
      isFromOwnDistrict(request, strangersDistrict(request.tables(), number))) {
    ++number;  // the next district
  }
  const RankRow row = strangerOf(request.tables(), number);
  DuelOpponent stranger{
      .name = row.name, .head = row.head, .level = request.player().get<Commander>().level};
  if (ranking.terms().allDistricts) {
    stranger.district = strangersDistrict(request.tables(), number);
  }
  const int64_t own = powerOf(request, request.playerId());
  int64_t weak = own / 16, strong = own * 16;
  while ((strong - weak) * 100 > own) {
    stranger.power = (weak + strong) / 2;
    (oddsAgainst(request, stranger) > odds ? weak : strong) = stranger.power;
  }
  stranger.power = strong;  // where a trifle decides all, not one who is far too easy
  return stranger;
}

bool isAsDrawn(Request& request, const DuelOpponent& opponent, double mostLost) {
  if (opponent.player != PlayerId{}) {
    const int64_t change = powerOf(request, opponent.player) - opponent.power;
    if (std::abs(change) * 100 > opponent.power * growthIgnored) return false;
  }
  const auto difficulty = std::ranges::find(difficulties, opponent.points, &Difficulty::points);
  if (difficulty == std::end(difficulties)) return false;
  const double gained = oddsAgainst(request, opponent) - difficulty->odds;
  return gained <= oddsGained && gained >= -mostLost;
}

}  // namespace

// Who fights with less than they have may: no opponent may be weak enough for them.
bool isAsDrawn(Request& request, const DuelOpponent& opponent) {
  return isAsDrawn(request, opponent, 100);
}

std::vector<DuelOpponent> keepDuels(Request& request, const Ranking& ranking,
                                    const std::vector<DuelOpponent>& drawn) {
  const bool stands = !drawn.empty() && std::ranges::all_of(drawn, [&](const auto& opponent) {
    return isAsDrawn(request, opponent, oddsLost);
  });
  return stands ? drawn : drawDuels(request, ranking);
}

std::vector<DuelOpponent> drawDuels(Request& request, const Ranking& ranking) {
  std::vector<std::pair<double, DuelOpponent>> people;
  for (DuelOpponent& other : neighbours(request, ranking)) {
    const double odds = oddsAgainst(request, other);
    people.emplace_back(odds, std::move(other));
  }
  std::vector<DuelOpponent> drawn;
  for (const auto& [points, odds] : difficulties) {
    const auto fits = std::ranges::find_if(
        people, [odds](const auto& other) { return std::abs(other.first - odds) <= oddsIgnored; });
    if (fits != people.end()) {
      drawn.push_back(std::move(fits->second));
      people.erase(fits);
    } else {
      drawn.push_back(stranger(request, ranking, odds));
    }
    drawn.back().points = points;
  }
  return drawn;
}

bool fightDuel(Request& request, const DuelOpponent& opponent, BattleType type, int background) {
  FightRecord record{.type = type,
                     .place = opponent.name,
                     .background = background,
                     .attacker = sideOf(request, request.playerId())};
  record.defender = opponent.player != PlayerId{}
                        ? sideOf(request, opponent.player)
                        : FightSide{opponent.name, opponent.level, opponent.head,
                                    troopsOf(request, opponent, record.attacker.formation)};
  return fightOut(request, record).winner == Side::Attacker;
}
