#include "server/talk/Drill.h"

#include "rules/garage/Embattle.h"
#include "server/ComputerCommanders.h"
#include "server/Notice.h"
#include "server/battle/Fights.h"
#include "server/talk/Chat.h"

// A fight against another player's formation that costs and brings nothing.

namespace {

// Within the window of the rate limits. The news of a fight takes the place of others.
constexpr int drillsAtOnce = 30, drillsPerAddress = 300, newsPerAddress = 5;
constexpr int wonNotice = 6303, lostNotice = 6304;
constexpr int drillGround = 3;

bool isEmpty(const FightSide& side) {
  return std::none_of(side.formation.begin(), side.formation.end(),
                      [](const auto& fighter) { return fighter.has_value(); });
}

bool isNewsFor(Request& request, PlayerId opponent) {
  if (isComputer(request, opponent)) return false;
  if (request.player(opponent).get<Blacklist>().players.contains(request.playerId())) return false;
  const std::string key = "drill news to " + std::to_string(static_cast<int64_t>(opponent));
  if (!request.rateLimits().allows(key, request.origin(), newsPerAddress, request.now())) {
    return false;
  }
  request.rateLimits().add(key, request.origin(), request.now());
  return true;
}

Outcome start(Request& request) {
  const auto opponent = request.arg<PlayerId>("player");
  if (opponent == request.playerId()) return isYourself;
  if (!request.exists(opponent)) return unknownPlayer;
  const std::string key = "drill " + std::to_string(static_cast<int64_t>(request.playerId()));
  if (!request.rateLimits().allows(key, drillsAtOnce, request.now()) ||
      !request.rateLimits().allows("drill", request.origin(), drillsPerAddress, request.now())) {
    return tooOften;
  }
  request.rateLimits().add(key, request.now());
  request.rateLimits().add("drill", request.origin(), request.now());

  FightRecord fight = drillOf(request, request.playerId(), opponent);
  if (isEmpty(fight.attacker)) return formationEmpty;
  if (isEmpty(fight.defender)) return noDrillPartner;
  const bool isNews = isNewsFor(request, opponent);
  FightId number{};
  const bool won = fightOut(request, fight, isNews ? &number : nullptr).winner == Side::Attacker;
  if (isNews) {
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
