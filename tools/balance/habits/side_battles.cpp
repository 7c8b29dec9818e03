/*
 * Spends playing time on the side modes, each behind its own isOpen test, and inspects troops
 * while gathering. A fight's time is taken with life.spend before the fight is requested, and
 * running out of time or a refused request ends the loop. The choice of the next battle, stage or
 * picture rests on the player's state as the previous requests left it.
 */
#include <algorithm>

#include "rules/battle/FightSupplies.h"
#include "rules/daily/Inspection.h"
#include "rules/garage/TankStrength.h"
#include "rules/modes/ClassicBattle.h"
#include "rules/modes/GoldBunker.h"
#include "rules/modes/Invasion.h"
#include "rules/modes/Trials.h"
#include "rules/modes/WarPicture.h"
#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

constexpr int sideFight = 20;  // seconds

// The dearest supplies are worth their diamonds: a player who has some triples them as often as
// possible.
void claimFight(Life& life) {
  // Both answers belong to the fight just requested, so this must run before any other request
  // replaces them.
  const auto fight = life.answer<int64_t>("fightId");
  if (life.answer<AwardList>("supplies").empty()) return;
  // Tripling takes a player who is not careless, a triple left today and the full price in
  // diamonds.
  const bool triples = life.style().care != Care::Careless &&
                       triplesLeft(life.player(), life.now()) > 0 &&
                       life.has(AwardType::Diamond) >= triplePrice;
  life.request("fight.claim", {{"fight", fight}, {"times", triples ? 3 : 1}});
}

// The easiest first.
void fightClassics(Life& life) {
  if (!life.isOpen("classicBattle")) return;
  if (life.player().get<ClassicBattles>().offered.empty()) life.request("state.refresh");
  while (classicsLeft(life.player(), life.now()) > 0) {
    // Zero means that none is chosen yet, so the first battle not won is taken whatever it needs.
    // After that only a lower power replaces it: 500, 300, 300 gives the second.
    int easiest = 0;
    int64_t power = 0;
    for (const auto& offered : life.player().get<ClassicBattles>().offered) {
      const auto& battle = life.tables().of<ClassicBattle>().at(offered.battle);
      const int64_t needed = recommendedPower(life.tables(), battle);
      if (offered.won || (easiest && needed >= power)) continue;
      easiest = offered.battle;
      power = needed;
    }
    if (whyNotFightClassic(life.tables(), life.player(), easiest, life.now()) ||
        !life.spend(sideFight))
      return;
    if (!life.request("classic.fight", {{"battle", easiest}})) return;
    claimFight(life);
  }
}

void repel(Life& life) {
  if (!life.isOpen("invade")) return;
  // Two fights at most in one call, even if whyNotRepel would allow more.
  for (int tries = 0; tries < 2 && !whyNotRepel(life.player(), life.now()); ++tries) {
    if (!life.spend(sideFight) || !life.request("invasion.fight")) return;
  }
  if (!whyNotTakeExtra(life.player(), life.now())) life.request("invasion.take_extra");
}

// Orange iron is scarce; silver goes first where it is short.
void inspect(Life& life) {
  if (!life.isOpen("inspection") || life.style().care == Care::Careless) return;
  // Counts down from the last offer. The test compares before it lowers the index, so three offers
  // give 2, 1, 0 and the unsigned index never wraps inside the body.
  for (size_t troop = troopOffers.size(); troop-- > 0;) {
    const AwardEntry& price = troopOffers[troop].price;
    // At least half must remain: a price of 500 needs 1,000 in hand.
    if (life.has(price.type) < 2 * price.num) continue;
    if (whyNotInspect(life.player(), troop, life.now())) continue;
    life.request("inspection.inspect", {{"troop", troop}});
  }
}

// Until the first defeat.
void goDown(Life& life) {
  if (!life.isOpen("gold_bunker")) return;
  if (!whyNotEnterBunker(life.tables(), life.player(), life.now()))
    life.request("gold_bunker.enter");
  // A fight here takes half the usual time, 10 seconds. When the time runs out the daily award is
  // still tried; after a refused request it is not.
  while (!whyNotGoDown(life.player()) && life.spend(sideFight / 2)) {
    if (!life.request("gold_bunker.fight")) return;
  }
  if (!whyNotTakeBunkerDaily(life.player(), life.now())) life.request("gold_bunker.take_daily");
}

// The next stage until it is lost; the last one that was cleared for the rest of the day.
template <class Mode, const AttemptTerms& terms>
void climb(Life& life, const std::string& name, const Table<SideStage>& stages, TankId tank = {}) {
  bool lost = false;
  for (;;) {
    const auto& trials = life.player().get<Mode>();
    const int cleared = trials.cleared;
    // With 4 of 10 stages cleared this is 5, and 4 again once 5 has been lost. With all 10 cleared
    // it stays at 10.
    const int stage =
        lost || cleared == int(stages.rows().size()) ? std::max(1, cleared) : cleared + 1;
    if (whyNotChallenge(life.tables(), life.player(), trials, terms, stage, life.now())) break;
    if (!life.spend(sideFight / 2)) break;
    if (!life.request(name + ".challenge", {{"stage", stage}, {"tank", tank}})) break;
    // A defeat shows in `cleared` not having reached the stage. Repeating a cleared stage
    // therefore does not count as one.
    lost = lost || life.player().get<Mode>().cleared < stage;
    // With nothing cleared before the fight there is no stage to fall back on.
    if (lost && cleared == 0) break;
  }
  if (!whyNotTakeDaily(life.player().get<Mode>(), life.now())) life.request(name + ".take_daily");
}

void challenge(Life& life) {
  if (life.isOpen("soul_road")) {
    // No tank is named for this mode, so the default TankId goes out with the request.
    climb<SoulRoad, soulRoadTerms>(life, "soul_road", soulRoadStages(life.tables()));
  }
  if (life.isOpen("single_hero")) {
    climb<LoneHero, loneHeroTerms>(life, "single_hero", loneHeroStages(life.tables()),
                                   heroOf(life.tables(), life.player()));
  }
}

int64_t troopsPower(Life& life) {
  return fightPower(enemySide(life.tables(), life.player().get<WarPicture>().troops).formation);
}

// Richer troops as long as they can be beaten: those with three stars or more are held fast.
void unrollPicture(Life& life) {
  if (!life.isOpen("warfarejigsaws")) return;
  const auto& picture = life.player().get<WarPicture>();
  // Once the last picture is completed, it remains the one to open.
  int next = std::min(picture.completed + 1, warPictures);
  const auto isFar = [&](const PictureTroop& troop) {
    return troop.picture == next && troop.level > life.level();
  };
  const auto& troops = life.tables().of<PictureTroop>();
  // One troop above the player's level is enough to go back a picture; picture 1 has none before
  // it.
  if (next > 1 && std::any_of(troops.begin(), troops.end(), isFar)) --next;
  if (!whyNotOpenPicture(life.tables(), life.player(), next, life.now())) {
    life.request("war_picture.open", {{"picture", next}});
  }
  const auto stars = [&](int troop) { return life.tables().of<PictureTroop>().at(troop).stars; };
  while (picture.open && refreshesLeft(life.player(), life.now()) > 0 && life.spend(5)) {
    // Above six tenths of the player's power, in whole numbers: against 1,000, troops of 601 are
    // strong and 600 are not.
    const bool strong = troopsPower(life) * 10 > life.power() * 6;
    std::array<bool, formationSlots> held{};
    for (size_t slot = 0; slot < held.size(); ++slot) {
      // Strong troops keep those below three stars, so that the refresh changes the rich ones;
      // otherwise the rich ones are kept and the rest change.
      held[slot] = strong ? stars(picture.troops[slot]) < 3 : stars(picture.troops[slot]) >= 3;
    }
    // Sent before the refresh, which has to know what is held.
    life.request("war_picture.hold", {{"held", held}});
    // Only free refreshes are used. This breaks off instead of returning, so that the fight below
    // still takes place.
    if (whyNotRefresh(life.player(), life.now()) || priceOfRefresh(life.player(), life.now()) > 0) {
      break;
    }
    if (!life.request("war_picture.refresh")) return;
  }
  if (!whyNotFightPicture(life.player()) && life.spend(sideFight)) {
    life.request("war_picture.fight");
  }
}

const Habit bunker{"gold bunker", When::Play, goDown};
const Habit trials{"soul road and lone hero", When::Play, challenge};
const Habit pictures{"war pictures", When::Play, unrollPicture};
const Habit classics{"classic battles", When::Play, fightClassics};
const Habit invasion{"invasion", When::Play, repel};
const Habit inspection{"inspection", When::Gather, inspect};

}  // namespace
