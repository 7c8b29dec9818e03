#include "server/battle/Fights.h"

#include <algorithm>

#include "rules/battle/Defeats.h"
#include "rules/battle/FightReport.h"
#include "rules/battle/FightSupplies.h"
#include "rules/garage/Odds.h"
#include "rules/garage/TankStrength.h"
#include "server/Mail.h"
#include "server/upgrade/EarlierVersions.h"

FightSide sideOf(Request& request, PlayerId id) {
  const Player& player = request.player(id);
  const auto& commander = player.get<Commander>();
  return {commander.name, commander.level, commander.head, formationOf(request.tables(), player),
          id};
}

FightSide sideOf(const Table<Monster>& monsters, const EnemySlots& slots, std::string name,
                 int level) {
  return {std::move(name), level, 0, formationOf(monsters, slots)};
}

void needAsShown(Request& request, int64_t power) {
  constexpr double growthIgnored = 1.05;
  const auto shown = request.arg<int64_t>("power", power);
  if (double(power) > double(shown) * growthIgnored) throw Refused{enemyStronger};
}

int oddsAgainst(Request& request, const Formation& defender) {
  const Formation own = sideOf(request, request.playerId()).formation;
  return static_cast<int>(oddsOf(request.tables(), own, defender));
}

namespace {

void noteOutcome(Request& request, BattleType mode, bool won) {
  Player& player = request.player();
  if (won != hasLostToday(player, mode, request.now())) return;
  auto& days = player.edit<Defeats>().days;
  won ? void(days.erase(mode)) : void(days[mode] = dayOf(request.now()));
}

// The player's last fights that nobody else was told of, the oldest first. Many cost nothing: they
// mustn't fill the disk.
struct OwnFights {
  static constexpr const char* section = "_fights";
  std::vector<FightId> last;
  void fields(auto& f) { f("last", last); }
};
constexpr size_t ownFightsKept = 20;

void noteOwn(Request& request, FightId fight) {
  auto& last = request.player().edit<OwnFights>().last;
  last.push_back(fight);
  if (last.size() <= ownFightsKept) return;
  request.storage().writeLater("DELETE FROM fight WHERE id = ?",
                               {static_cast<int64_t>(last.front())});
  last.erase(last.begin());
}

}  // namespace

BattleReport fightOut(Request& request, FightRecord& record, FightId* number) {
  record.seed = request.random().next() >> 1;  // messages hold signed numbers
  BattleReport report = fight(request.tables(), record);
  noteOutcome(request, record.type, report.winner == Side::Attacker);
  const FightId kept = request.keepFight(record);
  request.answer("fightId", kept);
  request.answer("fight", record);
  number ? void(*number = kept) : noteOwn(request, kept);
  return report;
}

void keepShared(Request& request, FightId fight) {
  std::erase(request.player().edit<OwnFights>().last, fight);
}

std::optional<FightRecord> findFight(Request& request, FightId number) {
  auto record = request.findFight<FightRecord>(number);
  if (record && !record->winner) fightAnew(request, *record);
  return record;
}

namespace {

constexpr int forgottenMail = 6226;

// Unclaimed supplies are sent by mail; those can't be tripled any more.
void sendForgotten(Request& request, Time before) {
  const auto forgotten = [&](const auto& entry) { return entry.second.time <= before; };
  const auto& waiting = request.player().get<FightSupplies>().waiting;
  if (std::none_of(waiting.begin(), waiting.end(), forgotten)) return;
  AwardList all;
  std::erase_if(request.player().edit<FightSupplies>().waiting, [&](const auto& entry) {
    if (forgotten(entry)) add(all, entry.second.awards);
    return forgotten(entry);
  });
  post(request, request.playerId(), forgottenMail, {}, all);
}

// Whoever comes back has no page any more that claims them.
const Upkeep supplies{[](Request& request) {
  sendForgotten(request, request.now() - (request.hasEntered() ? 0 : suppliesWait));
}};

}  // namespace

void offerSupplies(Request& request, FightId fight, const AwardList& awards) {
  sendForgotten(request, request.now());
  request.player().edit<FightSupplies>().waiting[static_cast<int64_t>(fight)] = {awards,
                                                                                 request.now()};
  request.answer("supplies", awards);
}

namespace {

Outcome watch(Request& request) {
  request.playerId();  // for players only
  const auto record = findFight(request, request.arg<FightId>("fight"));
  if (!record) return fightForgotten;
  request.answer("fight", *record);
  return done;
}

Outcome claim(Request& request) {
  const auto fight = request.arg<int64_t>("fight");
  const int times = request.arg<int>("times");
  if (times != 1 && times != 3) return notUnderstood;
  const Player& player = request.player();
  const auto& waiting = player.get<FightSupplies>().waiting;
  const auto won = waiting.find(fight);
  if (won == waiting.end()) return suppliesClaimed;
  if (times == 3) {
    if (triplesLeft(player, request.now()) < 1) return noTriplesLeft;
    if (const Outcome no = request.pay(AwardType::Diamond, triplePrice)) return no;
  }
  AwardList awards = won->second.awards;
  for (AwardEntry& award : awards) award.num *= times;
  auto& supplies = request.player().edit<FightSupplies>();
  supplies.waiting.erase(fight);
  if (times == 3) {
    supplies.triples.add(request.now());
    request.announce(Act::TripledClassicAward);
  }
  request.grant(awards);
  return done;
}

const Feature fights{{"fight.watch", watch}, {"fight.claim", claim}};

}  // namespace
