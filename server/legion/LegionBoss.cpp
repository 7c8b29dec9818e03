/*
 * Runs a legion's weekly boss fight. Players' attacks and the hourly fights of computer commanders
 * take the same path: editBoss brings the shared BossFight to the current week, fightWith builds a
 * record that starts from the damage done so far, and hurt books the result and the ranking. At
 * the end of a week settle pays the ranking. That has to happen before editBoss gets a time in the
 * next week, since it then replaces the whole BossFight.
 */
#include <algorithm>

#include "rules/battle/Monster.h"
#include "server/battle/Fights.h"
#include "server/legion/Legion.h"

// The legion's boss: all members wear it down for a week. A new fight begins on Monday.

namespace {

constexpr int bossGround = 8;
constexpr size_t bossSlot = 1;  // the middle of the front line

struct BossFight {
  static constexpr const char* section = "boss";
  int64_t week = 0;
  int boss = 1;
  int64_t lostHp = 0;
  std::vector<LegionScore> fighters;  // best first
  void fields(auto& f) {
    f("week", week), f("boss", boss), f("lost", lostHp), f("fighters", fighters);
  }
};

const Monster& bossAt(Request& request, int boss) {
  return request.tables().of<Monster>(legionBossTable).at(UnitId{boss});
}
int64_t hpOf(Request& request, int boss) {
  return bossAt(request, boss).fighter.attributes[AttributeType::Hp];
}

// Gets the fight of the week that `time` lies in. In a new week, damage and ranking start empty.
// Boss 2 is followed by 3 if it fell and by 2 again if not, and the number stops at legionBosses.
// An unused state has week 0 and stays at boss 1.
BossFight& editBoss(Request& request, LegionId id, Time time) {
  BossFight& fight = editLegion<BossFight>(request, id);
  if (fight.week == weekOf(time)) return fight;
  const bool fell = fight.week != 0 && fight.lostHp >= hpOf(request, fight.boss);
  const int next = std::min(legionBosses, fight.boss + fell);
  return fight = {.week = weekOf(time), .boss = next};
}

// Adds a fight's damage, and returns it.
int64_t hurt(Request& request, LegionId id, PlayerId player, Time time, const FightRecord& record,
             const BattleReport& report) {
  BossFight& fight = editBoss(request, id, time);
  const int64_t left = report.hp[formationSlots + bossSlot];
  // The record holds the lostHp from before the fight, so earlier damage isn't counted twice: with
  // 1000 hp, 300 lost before and 450 left, this fight did 250, and the total becomes 550.
  const int64_t damage =
      hpOf(request, fight.boss) - record.defender.formation[bossSlot]->lostHp - left;
  fight.lostHp += damage;
  auto& fighters = fight.fighters;
  auto own = std::find_if(fighters.begin(), fighters.end(),
                          [&](const LegionScore& other) { return other.id == player; });
  LegionScore score = scoreOf(legionState(request, id), player, damage);
  // Damage adds up over the week, so the old entry is replaced by the sum. It goes behind equal
  // scores: who rises from 200 to 300 stands after a member who already had 300.
  if (own != fighters.end()) {
    score.score += own->score;
    fighters.erase(own);
  }
  fighters.insert(std::find_if(fighters.begin(), fighters.end(),
                               [&](const LegionScore& other) { return other.score < score.score; }),
                  score);
  if (fight.lostHp >= hpOf(request, fight.boss)) {
    tellLegion(request, id, LegionPart::Boss,
               scoreOf(legionState(request, id), player, 0).name + "击毁了" +
                   bossAt(request, fight.boss).name + "！");
  }
  return damage;
}

FightRecord fightWith(Request& request, LegionId id, PlayerId player, Time time) {
  const BossFight& fight = editBoss(request, id, time);
  const Monster& boss = bossAt(request, fight.boss);
  FightRecord record{.type = BattleType::LegionBoss,
                     .place = boss.name,
                     .background = bossGround,
                     .attacker = sideOf(request, player),
                     .defender = {.name = boss.name, .level = boss.fighter.level}};
  record.defender.formation[bossSlot] = boss.fighter;
  record.defender.formation[bossSlot]->lostHp = fight.lostHp;
  return record;
}

Outcome attack(Request& request) {
  const LegionId id = ownLegion(request, LegionPart::Boss);
  const Time now = request.now();
  if (const Outcome no = whyNotFightBoss(request.player(), now)) return no;
  const BossFight& fight = editBoss(request, id, now);
  if (fight.lostHp >= hpOf(request, fight.boss)) return bossFallen;
  auto& member = request.player().edit<Membership>();
  member.bossFought = now;
  member.bossLegion = id;
  member.bossFights.add(now);
  FightRecord record = fightWith(request, id, request.playerId(), now);
  const BattleReport report = fightOut(request, record);
  request.answer("damage", hurt(request, id, request.playerId(), now, record, report));
  request.announce(Act::FoughtLegionBoss);
  answerLegion(request);
  return done;
}

void fightByHour(Request& request, LegionId id, Time time) {
  if (!isOpen(request.tables(), LegionPart::Boss, legionState(request, id).exp)) return;
  const auto members = legionState(request, id).members;
  for (const auto& [player, member] : members) {
    // Two daily hours give up to two fights a day. If both fall in the same hour, there is one.
    if (!member.isComputer || !(isHourOf(player, time, 7) || isHourOf(player, time, 10))) continue;
    const BossFight& boss = editBoss(request, id, time);
    if (boss.lostHp >= hpOf(request, boss.boss)) return;
    FightRecord record = fightWith(request, id, player, time);
    record.seed = request.random().next() >> 1;
    hurt(request, id, player, time, record, fight(request.tables(), record));
  }
}

void payFighters(Request& request, LegionId id) {
  // Reads the stored fight directly: editBoss with a later time could begin a new week and drop
  // the ranking that is to be paid.
  BossFight& fight = editLegion<BossFight>(request, id);
  const bool fell = fight.lostHp >= hpOf(request, fight.boss);
  const auto fighters = std::exchange(fight.fighters, {});
  for (size_t place = 0; place < fighters.size(); ++place) {
    // Rows count from 1, and the first missing one ends the payment. Computer commanders keep
    // their places though earn gives them nothing, so players don't move up.
    const auto* row = request.tables().of<LegionBossAward>().find(static_cast<int>(place) + 1);
    if (!row) break;
    const auto column = static_cast<size_t>(fight.boss - 1);
    earn(request, fighters[place].id, "军团BOSS第" + std::to_string(place + 1) + "名",
         fell ? row->fallenAward[column] : row->award[column]);
  }
}

void settle(Request& request, LegionId id, int64_t day) {
  const int64_t week = weekOf(startOfDay(day));
  if (week == weekOf(startOfDay(day + 1))) return;
  if (legionState<BossFight>(request, id).week == week) payFighters(request, id);
}

void showBoss(Request& request, LegionId id, LegionState& state) {
  if (!isOpen(request.tables(), LegionPart::Boss, state.card.exp)) return;
  // Edits although it only shows, so the new week's boss appears before anyone has attacked.
  const BossFight& fight = editBoss(request, id, request.now());
  state.boss = fight.boss;
  state.bossFullHp = hpOf(request, fight.boss);
  state.bossHp = std::max<int64_t>(0, state.bossFullHp - fight.lostHp);
  state.bossFighters = fight.fighters;
}

// There is no leave hook: who leaves stays in the ranking and is paid with the others. If the
// legion ends in mid-week, payFighters pays the places as they stand.
const LegionLife bossLife{
    {.hour = fightByHour, .day = settle, .show = showBoss, .end = payFighters}};
const Feature boss{{"legion_boss.attack", attack}};

}  // namespace
