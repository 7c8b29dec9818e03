/*
 * Plays the legion's part of a day. While gathering, `visit` joins a legion if the player has
 * none, views it once and works through salary, gifts, chests, parties, calls, dice, skills and
 * the war with that one view. While playing, `play` spends time on convoys, a post fight and the
 * boss. Two smaller habits look after a convoy that has arrived and shop in the legion's shop.
 * Most requests follow a whyNot check, and in the loops a refused request ends the repetition.
 */
#include <algorithm>

#include "rules/Commander.h"
#include "rules/data/Tables.h"
#include "rules/legion/LegionClub.h"
#include "rules/legion/LegionEscort.h"
#include "rules/legion/LegionShop.h"
#include "rules/legion/LegionWar.h"
#include "tools/balance/Habit.h"
#include "tools/balance/Life.h"

namespace {

constexpr int legionFight = 25, looking = 5;  // seconds

const Membership& memberOf(const Life& life) {
  return life.player().get<Membership>();
}

void feast(Life& life, const LegionState& legion) {
  if (memberOf(life).parties.today(life.now()) >= partiesADay) return;
  const PlayerId self = life.player().get<Commander>().id;
  // Being a guest at one open party is enough: the player then neither joins another nor holds
  // one.
  for (const OpenParty& party : legion.parties) {
    for (const PartyGuest& guest : party.guests) {
      if (guest.id == self) return;
    }
  }
  if (legion.parties.empty()) {
    life.request("legion.hold_party", {{"kind", 1}});
  } else {
    life.request("legion.join_party", {{"party", legion.parties.front().number}});
  }
}

void answerCalls(Life& life, const LegionState& legion) {
  const PlayerId self = life.player().get<Commander>().id;
  for (const RunningMobilisation& call : legion.mobilisations) {
    // Checked before each call, since a join may have used up the day's last response.
    if (memberOf(life).responses.today(life.now()) >= responsesADay) return;
    if (!call.members.contains(self)) life.request("mobilise.join", {{"mobilisation", call.id}});
  }
}

// A third of the silver, and the skill that is cheapest.
void learn(Life& life) {
  while (true) {
    // Skill 1 is the start, and the strict comparison keeps the earlier skill on a tie: levels 3,
    // 2, 2 give the second.
    int next = 1;
    for (const LegionSkill& skill : life.tables().of<LegionSkill>()) {
      if (skillLevelOf(life.player(), skill.id) < skillLevelOf(life.player(), next)) {
        next = skill.id;
      }
    }
    if (whyNotRaiseSkill(life.tables(), life.player(), next, life.now())) return;
    const int level = skillLevelOf(life.player(), next);
    // Entry 1 of the price is weighed against the silver: a price of 1,000 needs 3,000 in hand.
    if (3 * skillPrice(life.tables(), next, level)[1].num > life.has(AwardType::Silver)) return;
    if (!life.request("legion.raise_skill", {{"skill", next}})) return;
  }
}

void escort(Life& life) {
  // This time is spent even if there turns out to be nothing to send or rob.
  if (!life.spend(looking)) return;
  if (!whyNotSendConvoy(life.player(), life.now())) {
    life.request("escort.view");
    life.request("escort.start");
  }
  while (life.style().care != Care::Careless && !whyNotRob(life.player(), life.now())) {
    // The convoys are viewed again before each robbery, as the last one may have changed them. The
    // fight's time is spent before it is known whether a target is weak enough.
    if (!life.spend(legionFight) || !life.request("escort.view")) return;
    const auto convoys = life.answer<std::vector<Convoy>>("convoys");
    const auto weakest =
        std::min_element(convoys.begin(), convoys.end(),
                         [](const Convoy& a, const Convoy& b) { return a.power < b.power; });
    // An empty list gives end(), which must be ruled out before it is read. If the weakest convoy
    // is too strong, so are the others.
    if (weakest == convoys.end() || weakest->power > life.power()) return;
    if (!life.request("escort.rob", {{"owner", weakest->owner}})) return;
  }
}

void visit(Life& life) {
  if (!life.isOpen("legion")) return;
  if (!inLegion(life.player())) {
    if (!life.request("legion.list")) return;
    const auto legions = life.answer<std::vector<LegionCard>>("legions");
    // The first legion listed is the one applied to; without a legion or with a refusal the visit
    // ends here.
    if (legions.empty() || !life.request("legion.apply", {{"legion", legions.front().id}})) return;
  }
  const Time now = life.now();
  if (!life.request("legion.view")) return;
  // A copy from the moment of the view: the points, parties and calls used below do not follow
  // what later requests change.
  const auto legion = life.answer<LegionState>("legion");
  const auto isOpenPart = [&](LegionPart part) {
    return isOpen(life.tables(), part, legion.card.exp);
  };
  if (!whyNotTakeSalary(life.player(), now)) life.request("legion.take_salary");
  if (!whyNotHarvest(life.player(), life.tables().of<LegionHarvest>().at(1), now)) {
    life.request("legion.harvest", {{"kind", 1}});
  }
  // Paying players give gift 2, the others gift 1, until whyNotGive or a refused request ends it.
  const LegionGift& gift = life.tables().of<LegionGift>().at(life.style().pays() ? 2 : 1);
  while (!whyNotGive(life.player(), gift, now)) {
    if (!life.request("legion.give", {{"gift", gift.id}})) break;
  }
  for (const LegionChest& chest : life.tables().of<LegionChest>()) {
    if (!whyNotOpenChest(life.player(), chest, legion.points, now)) {
      life.request("legion.open_chest", {{"chest", chest.id}});
    }
  }
  if (isOpenPart(LegionPart::Party)) feast(life, legion);
  if (isOpenPart(LegionPart::Mobilisation)) answerCalls(life, legion);
  while (isOpenPart(LegionPart::Dice) && !whyNotThrow(life.player(), now)) {
    if (!life.request("legion.throw_dice")) break;
  }
  if (!memberOf(life).gains.empty()) life.request("legion.collect");
  if (isOpenPart(LegionPart::Skills)) learn(life);
  // Before the final, whyNotEnter alone decides. For the final the legion must also have a place
  // in it, which the answer to legion_war.view tells.
  const WarDate next = nextWar(now);
  if (next.round != WarRound::Final && !whyNotEnter(life.player(), now)) {
    life.request("legion_war.enter");
  } else if (next.round == WarRound::Final && !whyNotEnter(life.player(), now)) {
    life.request("legion_war.view");
    if (life.answer<WarState>("war").inFinal) life.request("legion_war.enter");
  }
}

void play(Life& life) {
  if (!inLegion(life.player())) return;
  escort(life);
  // Posts 1 to 10 are left as they are, and one fight a day is enough. The time is asked for last,
  // so none is spent when no fight is due.
  if (memberOf(life).post > 10 && memberOf(life).postFights.today(life.now()) == 0 &&
      life.spend(legionFight)) {
    // The target is the next post up, but at furthest 50: from post 30 it is 29, from post 80 it
    // is 50.
    life.request("legion.challenge_post", {{"post", std::min(50, memberOf(life).post - 1)}});
  }
  if (whyNotFightBoss(life.player(), life.now()) || !life.request("legion.view")) return;
  // The boss's hit points come with the view, so it has to precede this test; they are not read
  // again between attacks.
  if (life.answer<LegionState>("legion").bossHp <= 0) return;
  while (!whyNotFightBoss(life.player(), life.now()) && life.spend(legionFight)) {
    if (!life.request("legion_boss.attack")) return;
  }
}

// Chests of the war: what they buy is worth more than what lies in them.
void shopInLegion(Life& life) {
  const ShopVisit goods{life.tables(), life.player(), life.now()};
  for (const Offer& offer : legionShop.offers(goods)) {
    // Quoted and bought one at a time, so a visit takes at most one of each offer.
    if (!quote(goods, legionShop, offer, 1).refusal) {
      life.request("offer.buy", {{"shop", "legion_shop"}, {"offer", offer.id}, {"count", 1}});
    }
  }
}

const Habit convoys{"convoys", When::Arrive, [](Life& life) {
                      const auto& escort = life.player().get<Escort>();
                      if (escort.isOnRoad() && life.now() >= escort.arrival) {
                        life.request("escort.view");
                      }
                    }};
const Habit legion{"legion", When::Gather, visit};
const Habit legionFights{"legion fights", When::Play, play};
const Habit legionShopping{"legion shop", When::Gather, shopInLegion};

}  // namespace
