/*
 * Runs two modes with numbered stages: walk fights with the formation from the garage, standAlone
 * with a single tank. Each has its own state, terms and stages, but both go through challenge,
 * which spends the attempt, fights and grants, and through takeDaily. challenge itself refuses
 * nothing, so its callers must have checked everything before.
 */
#include "rules/modes/Trials.h"

#include "rules/Unlocks.h"
#include "rules/garage/Embattle.h"
#include "rules/garage/TankStrength.h"
#include "server/Attempts.h"
#include "server/battle/Fights.h"

namespace {

// Fights against a stage, and grants its awards for a victory.
void challenge(Request& request, Trials& trials, const AttemptTerms& terms, const SideStage& stage,
               FightRecord record) {
  // Spent before the fight, so a defeat costs an attempt as well.
  trials.attempts.spend(terms, request.now());
  // The callers leave place and background open, as both follow from the stage.
  record.place = std::to_string(stage.id);
  record.background = stage.background;
  if (fightOut(request, record).winner != Side::Attacker) return;
  AwardList awards = stage.award;
  // With cleared at 11, a victory on stage 12 adds the first award and sets cleared to 12. Beating
  // 12 again brings only the usual award.
  if (stage.id > trials.cleared) {
    trials.cleared = stage.id;
    add(awards, stage.firstAward);
  }
  // Counts every victory, repeated stages included. Were winsToSoul 5, the 5th and the 10th would
  // each add a soul.
  if (++trials.wins % winsToSoul == 0) {
    add(awards, {drawSoul(request.tables(), request.random())});
  }
  request.grant(awards);
}

Outcome walk(Request& request) {
  const Player& player = request.player();
  const int number = request.arg<int>("stage");
  if (const Outcome no = whyNotChallenge(request.tables(), player, player.get<SoulRoad>(),
                                         soulRoadTerms, number, request.now())) {
    return no;
  }
  if (const Outcome no = whyNotEmbattle(player, player.get<Garage>().formation)) return no;
  const SideStage* stage = soulRoadStages(request.tables()).find(number);
  // The number comes with the request and may match no stage. Tested before anything is announced
  // or spent.
  if (!stage) return stageClosed;
  const auto& enemies = request.tables().of<Monster>("soul_road_monster");
  request.announce(Act::ChallengedSoulRoad);
  challenge(request, request.player().edit<SoulRoad>(), soulRoadTerms, *stage,
            {.type = BattleType::SoulRoad,
             .attacker = sideOf(request, request.playerId()),
             .defender = sideOf(enemies, stage->enemies, stage->name, stage->level)});
  return done;
}

Outcome standAlone(Request& request) {
  const Player& player = request.player();
  const int number = request.arg<int>("stage");
  const auto hero = request.arg<TankId>("tank");
  if (const Outcome no = whyNotChallenge(request.tables(), player, player.get<LoneHero>(),
                                         loneHeroTerms, number, request.now())) {
    return no;
  }
  if (const Outcome no = whyNotEmbattle(player, heroAlone(hero))) return no;
  const SideStage* stage = loneHeroStages(request.tables()).find(number);
  if (!stage) return stageClosed;
  FightSide own = sideOf(request, request.playerId());
  // Only the formation is replaced, by one with the chosen tank alone. The rest of the side stays
  // as in other fights.
  own.formation = formationOf(request.tables(), player, heroAlone(hero));
  const auto& enemies = request.tables().of<Monster>("single_hero_monster");
  request.announce(Act::ChallengedLoneHero);
  challenge(request, request.player().edit<LoneHero>(), loneHeroTerms, *stage,
            {.type = BattleType::LoneHero,
             .attacker = std::move(own),
             .defender = sideOf(enemies, stage->enemies, stage->name, stage->level)});
  return done;
}

template <class Mode>
Outcome takeDaily(Request& request, const AwardList& award) {
  if (const Outcome no = whyNotTakeDaily(request.player().get<Mode>(), request.now())) return no;
  // Each mode keeps its own count, so taking one daily award doesn't use up the other.
  request.player().edit<Mode>().daily.add(request.now());
  request.grant(award);
  return done;
}

Outcome takeRoadDaily(Request& request) {
  // Worked out before the claim is recorded; if takeDaily refuses, it is simply dropped.
  const AwardList award = soulRoadDailyAward(request.tables(), request.player());
  if (const Outcome no = takeDaily<SoulRoad>(request, award)) return no;
  // Reached only when the award has been granted, so a refused claim isn't announced.
  request.announce(Act::ClaimedSoulRoadDaily);
  return done;
}

Outcome takeHeroDaily(Request& request) {
  return takeDaily<LoneHero>(request, loneHeroDailyAward(request.tables(), request.player()));
}

const Feature trials{{"soul_road.challenge", walk},
                     {"soul_road.take_daily", takeRoadDaily},
                     {"soul_road.buy_attempt", buyAttempt<SoulRoad, soulRoadTerms>},
                     {"single_hero.challenge", standAlone},
                     {"single_hero.take_daily", takeHeroDaily},
                     {"single_hero.buy_attempt", buyAttempt<LoneHero, loneHeroTerms>}};

}  // namespace
