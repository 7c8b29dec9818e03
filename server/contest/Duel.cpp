#include "server/contest/Duel.h"

#include <algorithm>

#include "rules/garage/TankStrength.h"
#include "server/battle/Fights.h"

namespace {

constexpr int64_t neighbourCount = 20;  // in the ranking, as possible opponents

struct Difficulty {
  int points;
  int64_t least, most;  // per cent of the player's power
};
constexpr Difficulty difficulties[] = {
    {easyPoints, 65, 80}, {evenPoints, 90, 105}, {hardPoints, 115, 135}};
constexpr int64_t growthIgnored = 5;  // per cent

int64_t powerOf(Request& request, PlayerId player) {
  return fightPower(formationOf(request.tables(), request.player(player)));
}

// Players near the player's own place.
std::vector<DuelOpponent> neighbours(Request& request, const Ranking& ranking) {
  std::vector<DuelOpponent> people;
  const int64_t own = ranking.placeOf(request, request.playerId()).value_or(1);
  const int64_t from = std::max<int64_t>(1, own - neighbourCount / 2);
  for (const RankRow& row : ranking.rows(request, from, neighbourCount)) {
    if (row.player == PlayerId{} || row.player == request.playerId()) continue;
    people.push_back({.player = row.player,
                      .name = row.name,
                      .head = row.head,
                      .level = row.level,
                      .power = powerOf(request, row.player),
                      .district = row.district});
  }
  return people;
}

}  // namespace

bool isAsDrawn(Request& request, const DuelOpponent& opponent) {
  if (opponent.player != PlayerId{}) {
    const int64_t change = powerOf(request, opponent.player) - opponent.power;
    if (std::abs(change) * 100 > opponent.power * growthIgnored) return false;
  }
  const auto difficulty = std::ranges::find(difficulties, opponent.points, &Difficulty::points);
  return difficulty != std::end(difficulties) &&
         opponent.power * 100 >=
             powerOf(request, request.playerId()) * (difficulty->least - growthIgnored);
}

std::vector<DuelOpponent> keepDuels(Request& request, const Ranking& ranking,
                                    const std::vector<DuelOpponent>& drawn) {
  const bool stands = !drawn.empty() && std::ranges::all_of(drawn, [&](const auto& opponent) {
    return isAsDrawn(request, opponent);
  });
  return stands ? drawn : drawDuels(request, ranking);
}

std::vector<DuelOpponent> drawDuels(Request& request, const Ranking& ranking) {
  const int64_t own = powerOf(request, request.playerId());
  const int level = request.player().get<Commander>().level;
  Random& random = request.random();
  std::vector<DuelOpponent> people = neighbours(request, ranking), drawn;
  for (const Difficulty& difficulty : difficulties) {
    const auto fits = std::find_if(people.begin(), people.end(), [&](const DuelOpponent& other) {
      return other.power * 100 >= own * difficulty.least &&
             other.power * 100 <= own * difficulty.most;
    });
    if (fits != people.end()) {
      drawn.push_back(*fits);
      people.erase(fits);
    } else {
      const uint64_t number = random.next();
      const RankRow stranger = strangerOf(request.tables(), number);
      drawn.push_back({.name = stranger.name,
                       .head = stranger.head,
                       .level = level,
                       .power = own * random.between(difficulty.least, difficulty.most) / 100});
      if (ranking.terms().allDistricts) {
        drawn.back().district = strangersDistrict(request.tables(), number);
      }
    }
    drawn.back().points = difficulty.points;
  }
  return drawn;
}

bool fightDuel(Request& request, const DuelOpponent& opponent, BattleType type, int background) {
  FightRecord record{.type = type,
                     .place = opponent.name,
                     .background = background,
                     .attacker = sideOf(request, request.playerId())};
  if (opponent.player != PlayerId{}) {
    record.defender = sideOf(request, opponent.player);
  } else {
    record.defender = {
        opponent.name, opponent.level, opponent.head,
        duelFormation(request.tables(), opponent.level, opponent.power, record.attacker.formation)};
  }
  return fightOut(request, record).winner == Side::Attacker;
}
