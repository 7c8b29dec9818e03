#include "server/talk/Drill.h"

#include "rules/garage/Embattle.h"
#include "server/Notice.h"
#include "server/battle/Fights.h"
#include "server/talk/Chat.h"

// A fight against another player's formation that costs and brings nothing.

namespace {

constexpr int drillsAtOnce = 30;  // within the window of the rate limits
constexpr int wonNotice = 6303, lostNotice = 6304;
constexpr int drillGround = 3;

bool isEmpty(const FightSide& side) {
  return std::none_of(side.formation.begin(), side.formation.end(),
                      [](const auto& fighter) { return fighter.has_value(); });
}

Outcome start(Request& request) {
  const auto opponent = request.arg<PlayerId>("player");
  if (opponent == request.playerId()) return isYourself;
  if (!request.exists(opponent)) return unknownPlayer;
  const std::string key = "drill " + std::to_string(static_cast<int64_t>(request.playerId()));
  if (!request.rateLimits().allows(key, drillsAtOnce, request.now())) return tooOften;
  request.rateLimits().add(key, request.now());

  FightRecord fight = drillOf(request, request.playerId(), opponent);
  if (isEmpty(fight.attacker)) return formationEmpty;
  if (isEmpty(fight.defender)) return noDrillPartner;
  FightId number{};
  const bool won = fightOut(request, fight, &number).winner == Side::Attacker;
  if (!request.player(opponent).get<Blacklist>().players.contains(request.playerId())) {
    notify(request, opponent, NoticeKind::Fight, won ? wonNotice : lostNotice,
           {fight.attacker.name}, ModuleType::None, number);
  }
  return done;
}

const Feature drill{{"drill.start", start}};

}  // namespace

FightRecord drillOf(Request& request, PlayerId attacker, PlayerId defender) {
  return {.type = BattleType::Drill,
          .background = drillGround,
          .seed = request.random().next() >> 1,  // messages hold signed numbers
          .attacker = sideOf(request, attacker),
          .defender = sideOf(request, defender)};
}
