#include "rules/contest/PowerContest.h"

#include <cmath>

#include "rules/garage/TankStrength.h"
#include "server/Ranking.h"

namespace {

constexpr int contestMail = 6301;
constexpr Time measuringInterval = minutes(2);

// The power of a typical player at this level.
int64_t usualPower(int level) {
  constexpr std::pair<int, double> steps[] = {{20, 8e4},   {30, 1.7e5}, {43, 3.1e5}, {50, 4.9e5},
                                              {60, 1.6e6}, {70, 2.8e6}, {90, 4.5e6}};
  const auto* next = std::begin(steps) + 1;
  while (next + 1 != std::end(steps) && next->first < level) ++next;
  const auto& [low, least] = next[-1];
  const auto& [high, most] = next[0];
  return std::llround(std::lerp(least, most, double(level - low) / (high - low)));
}

const Ranking strongest{
    {.name = "power_contest",
     .closing = Closing::WithEvent,
     .event = &powerContest,
     .awards = "fightpower_ranking_award",
     .mail = contestMail,
     .competitors = {
         .count = 100, .lowest = 20, .highest = 85, .score = usualPower, .from = days(1)}}};

void measure(Request& request, Time pause) {
  Player& player = request.player();
  const auto run = powerContest.run(request.tables(), player, request.now());
  if (!run) return;
  if (stateOf<PowerContest>(player, *run).measured + pause > request.now()) return;
  const int64_t power = fightPower(formationOf(request.tables(), player));
  auto& state = editState<PowerContest>(player, *run);
  state.measured = request.now();
  if (power <= state.best) return;
  state.best = power;
  strongest.raise(request, request.playerId(), power);
}

const Upkeep measuring{[](Request& request) { measure(request, measuringInterval); }};

// Measures at once: the player opens the contest to see their latest power.
const Feature contest{{"power_contest.measure", [](Request& request) -> Outcome {
                         measure(request, 0);
                         return done;
                       }}};

}  // namespace
