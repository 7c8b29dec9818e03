/*
 * Leads the player along a road of stops, each with an enemy or a chest. The run lies in the
 * player's Expedition, where passed is the last stop dealt with: stops count from 1, so
 * road[passed] is the next one. setOut replaces the run, fight and openChest move passed on, and
 * revive and boost change the run for whisky.
 */
#include "rules/modes/Expedition.h"

#include "server/Attempts.h"
#include "server/battle/Fights.h"

namespace {

constexpr int backgrounds = 10;

AwardList draw(const ExpeditionChest& chest, Random& random) {
  // The coins are certain, and exactly one of the mystery candidates is added, picked by weight.
  AwardList awards = chest.coins;
  add(awards, random.pick(chest.mystery, &ExpeditionChest::Candidate::weight).award);
  return awards;
}

// The awards of a chest that the player has reached but not opened.
AwardList chestAhead(Request& request) {
  const auto& run = request.player().get<Expedition>();
  const auto road = roadOf(request.tables());
  // After the last stop passed equals the length of the road, so the bound must be tested before
  // the index. With passed at 3, road[3] is stop 4. An enemy there gives an empty list, as does
  // the end of the road.
  if (run.passed >= static_cast<int>(road.size()) || !road[run.passed].chest) return {};
  return draw(*road[run.passed].chest, request.random());
}

Outcome setOut(Request& request) {
  Player& player = request.player();
  if (const Outcome no = whyNotSetOut(request.tables(), player, request.now())) return no;
  // Must come before the run is replaced below, as chestAhead reads the old run's passed.
  if (const AwardList left = chestAhead(request); !left.empty()) request.grant(left);
  auto& run = player.edit<Expedition>();
  // Only the attempts and the highest power carry over, the rest starts afresh. With 900 from the
  // last run and 700 now, the new road is drawn for 900.
  Expedition next{.attempts = run.attempts,
                  .power = std::max(run.power, expeditionPower(request.tables(), player))};
  next.attempts.spend(expeditionTerms, request.now());
  next.enemies =
      drawRoad(request.tables(), next.power, player.get<Commander>().level, request.random());
  // Replaced in one go, once the new run is complete: its attempts and power were read from the
  // old one.
  run = std::move(next);
  return done;
}

Outcome fight(Request& request) {
  const Tables& tables = request.tables();
  Player& player = request.player();
  const auto stop = request.arg<int>("stop");
  const auto places = request.arg<TankPlaces>("tanks");
  if (const Outcome no = whyNotFight(tables, player, stop, places)) return no;

  // Stops count from 1 but the road from 0, and the enemies have numbers of their own, also from
  // 1. They differ as soon as a chest lies on the way.
  const int number = roadOf(tables).at(stop - 1).enemy;
  auto& run = player.edit<Expedition>();
  RoadEnemy& enemy = run.enemies.at(number - 1);
  const ExpeditionStage& stage = stageOf(tables, enemy);
  const auto& commander = player.get<Commander>();
  // The backgrounds repeat: enemy 1 gets 2, enemy 9 gets 10 and enemy 10 gets 1 again.
  FightRecord record{.type = BattleType::Expedition,
                     .place = std::to_string(number),
                     .background = 1 + number % backgrounds,
                     .attacker = {commander.name, commander.level, commander.head,
                                  expeditionFormation(tables, player, places), commander.id},
                     .defender = {stage.name, stage.level, 0, formationOf(tables, enemy)}};
  const BattleReport report = fightOut(request, record);
  // Done whoever wins, so losses count after a defeat as well. passed then stays where it is.
  takeLosses(run, places, record.attacker.formation, enemy, record.defender.formation, report);
  run.team = places;
  if (report.winner != Side::Attacker) return done;
  run.passed = stop;
  request.announce(Act::WonExpedition);
  if (enemy.isBoss) request.announce(Act::FinishedExpedition);
  return done;
}

Outcome openChest(Request& request) {
  const auto stop = request.arg<int>("stop");
  if (const Outcome no = whyNotOpenChest(request.tables(), request.player(), stop)) return no;
  // chestAhead doesn't know the requested stop but takes the one after passed. So the grant must
  // come before passed moves, and whyNotOpenChest must let no other stop through.
  request.grant(chestAhead(request));
  request.player().edit<Expedition>().passed = stop;
  return done;
}

// Refused after the last enemy: the whisky would be wasted.
Outcome whyNotSpend(Request& request) {
  const auto& run = request.player().get<Expedition>();
  // Here done means no objection: it tests as false in the callers, which then go on.
  return enemiesAhead(request.tables(), run.passed) > 0 ? done : Outcome(nobodyLeftToFight);
}

Outcome revive(Request& request) {
  const auto tank = request.arg<TankId>("tank");
  Player& player = request.player();
  if (const Outcome no = whyNotRevive(player, tank, request.now())) return no;
  if (const Outcome no = whyNotSpend(request)) return no;
  // Worked out before revivals goes up, so this revival can't raise its own price.
  const int64_t price = revivalPrice(player.get<Expedition>());
  if (const Outcome no = request.pay(AwardType::Whisky, price)) return no;
  auto& run = player.edit<Expedition>();
  run.lost.erase(tank);
  ++run.revivals;
  return done;
}

Outcome boost(Request& request) {
  const auto kind = request.arg<int>("boost");
  // The number comes with the request and becomes an index into boosts below. A negative one would
  // turn into a huge size_t.
  if (kind < 0 || kind >= boostCount) return notUnderstood;
  Player& player = request.player();
  const Boost boost{kind};
  if (const Outcome no = whyNotBoost(player, boost, request.now())) return no;
  if (const Outcome no = whyNotSpend(request)) return no;
  // As with a revival, the price is taken before the count goes up.
  const int64_t price = boostPrice(player.get<Expedition>(), boost);
  if (const Outcome no = request.pay(AwardType::Whisky, price)) return no;
  ++player.edit<Expedition>().boosts[static_cast<size_t>(kind)];
  return done;
}

const Feature expedition{{"expedition.set_out", setOut},
                         {"expedition.fight", fight},
                         {"expedition.open_chest", openChest},
                         {"expedition.revive", revive},
                         {"expedition.boost", boost},
                         {"expedition.buy_attempt", buyAttempt<Expedition, expeditionTerms>}};

}  // namespace
