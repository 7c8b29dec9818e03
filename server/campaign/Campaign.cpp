#include "rules/campaign/Campaign.h"

#include "rules/garage/ModelPlayer.h"
#include "rules/garage/TankStrength.h"
#include "server/Request.h"
#include "server/battle/Fights.h"

namespace {

constexpr size_t walkthroughsKept = 5;  // for each checkpoint

// Victories of the lowest-level players in the district, as examples for others.
struct Walkthroughs {
  static constexpr const char* section = "walkthroughs";
  int64_t edition = 0;  // of the game
  std::map<CheckpointId, std::vector<Walkthrough>> byCheckpoint;
  void fields(auto& f) { f("edition", edition), f("byCheckpoint", byCheckpoint); }
};

// By another edition's rules or tables a fight can't be watched any more: others take its place.
const auto& walkthroughsOf(Request& request) {
  const int64_t edition = request.tables().edition();
  if (request.district().get<Walkthroughs>().edition != edition)
    request.district().edit<Walkthroughs>() = {edition, {}};
  return request.district().get<Walkthroughs>().byCheckpoint;
}

const Checkpoint& checkpointIn(Request& request) {
  const auto id = request.arg<CheckpointId>("checkpoint");
  if (const Checkpoint* row = request.tables().of<Checkpoint>().find(id)) return *row;
  throw Refused{notUnderstood};
}

// The awards of a victory, the first or a later one.
AwardList awardsOf(Request& request, const Checkpoint& checkpoint) {
  AwardList awards = checkpoint.award;
  const auto& drop = checkpoint.drop;
  if (drop && request.random().between(1, 1000) <= drop->chance) {
    add(awards, drop->award);
  }
  return awards;
}

void countWins(Request& request, const Checkpoint& checkpoint, int wins) {
  if (!checkpoint.isFinal) return;
  auto& progress = request.player().edit<CampaignProgress>();
  if (!isToday(progress.day, request.now())) {
    progress.day = dayOf(request.now());
    progress.wins.clear();
  }
  progress.wins[checkpoint.id] += wins;
}

void offerWalkthrough(Request& request, CheckpointId checkpoint, const FightRecord& fight) {
  const FightSide& winner = fight.attacker;
  const auto isStronger = [&](const Walkthrough& other) { return other.level > winner.level; };
  const auto& all = walkthroughsOf(request);
  const auto known = all.find(checkpoint);
  if (known != all.end() && known->second.size() == walkthroughsKept &&
      !isStronger(known->second.back())) {
    return;
  }
  auto& list = request.district().edit<Walkthroughs>().byCheckpoint[checkpoint];
  const auto number = static_cast<int64_t>(request.keepFight(fight, true));
  list.insert(std::find_if(list.begin(), list.end(), isStronger),
              {number, winner.name, winner.level});
  if (list.size() > walkthroughsKept) list.pop_back();
}

// The enemy side has the name and the level of its first unit.
FightRecord recordOf(const Tables& tables, const Checkpoint& checkpoint, FightSide attacker) {
  const auto& monsters = tables.of<Monster>();
  const Monster& first =
      monsters.at(*std::find_if(checkpoint.enemies.begin(), checkpoint.enemies.end(),
                                [](UnitId unit) { return unit != UnitId{}; }));
  return {.type = BattleType::Campaign,
          .place = checkpoint.number(),
          .background = checkpoint.background,
          .attacker = std::move(attacker),
          .defender = sideOf(monsters, checkpoint.enemies, first.name, first.fighter.level)};
}

Outcome fight(Request& request) {
  const Checkpoint& checkpoint = checkpointIn(request);
  Player& player = request.player();
  if (const Outcome no = whyNotFight(player, checkpoint, request.now())) return no;
  if (const Outcome no = request.pay(AwardType::Energy, energyOfFight(checkpoint))) return no;

  FightRecord record = recordOf(request.tables(), checkpoint, sideOf(request, request.playerId()));
  const BattleReport report = fightOut(request, record);
  request.announce(Act::FoughtCheckpoint, 1, static_cast<int>(checkpoint.id));
  const bool isNew = !isCleared(player.get<CampaignProgress>(), checkpoint.id);
  if (report.winner != Side::Attacker) {
    if (isNew) player.edit<CampaignProgress>().lostWith = fightPower(record.attacker.formation);
    return done;
  }

  countWins(request, checkpoint, 1);
  AwardList awards = awardsOf(request, checkpoint);
  int64_t exp = checkpoint.exp;
  if (isNew) {
    add(awards, checkpoint.firstAward);
    exp += checkpoint.firstExp;
    offerWalkthrough(request, checkpoint.id, record);
    auto& progress = player.edit<CampaignProgress>();
    progress.cleared = checkpoint.id;
    progress.lostWith = 0;
    request.announce(Act::ClearedCheckpoint, 1, static_cast<int>(checkpoint.id));
  }
  request.grant(awards);
  request.answer("exp", request.gainExp(request.playerId(), exp));
  return done;
}

// Before any player has won, a model formation shows how to win.
void demonstrate(Request& request, const Checkpoint& checkpoint) {
  constexpr int tries = 100;
  const Tables& tables = request.tables();
  const int level = checkpoint.level;
  FightRecord record = recordOf(
      tables, checkpoint, {"教导队", level, 1, modelFormation(tables, level, Care::Thorough)});
  for (int seed = 0; seed < tries; ++seed) {
    record.seed = static_cast<uint64_t>(seed);
    if (fight(tables, record).winner != Side::Attacker) continue;
    return offerWalkthrough(request, checkpoint.id, record);
  }
}

Outcome walkthroughs(Request& request) {
  request.playerId();  // players only
  const Checkpoint& checkpoint = checkpointIn(request);
  const auto& all = walkthroughsOf(request);
  if (!all.contains(checkpoint.id)) demonstrate(request, checkpoint);
  const auto known = all.find(checkpoint.id);
  request.answer("walkthroughs", known == all.end() ? std::vector<Walkthrough>() : known->second);
  return done;
}

Outcome sweep(Request& request) {
  const Checkpoint& checkpoint = checkpointIn(request);
  const int rounds = request.arg<int>("rounds");
  if (rounds != 1 && rounds != 5 && rounds != 10) return notUnderstood;
  if (const Outcome no = whyNotSweep(request.player(), checkpoint, rounds, request.now())) {
    return no;
  }
  if (const Outcome no = request.pay(AwardType::Energy, rounds * energyOfFight(checkpoint))) {
    return no;
  }

  countWins(request, checkpoint, rounds);
  std::vector<AwardList> gained;
  for (int round = 0; round < rounds; ++round) {
    gained.push_back(request.credit(request.playerId(), awardsOf(request, checkpoint)));
  }
  request.gainExp(request.playerId(), rounds * checkpoint.exp);
  request.answer("rounds", gained);
  request.announce(Act::FoughtCheckpoint, rounds, static_cast<int>(checkpoint.id));
  return done;
}

const Feature campaign{
    {"campaign.fight", fight}, {"campaign.walkthroughs", walkthroughs}, {"campaign.sweep", sweep}};

}  // namespace
