#include "rules/mine/Mine.h"

#include <algorithm>

#include "rules/Unlocks.h"
#include "rules/garage/TankStrength.h"
#include "server/ComputerCommanders.h"
#include "server/Notice.h"
#include "server/Outline.h"
#include "server/battle/Fights.h"
#include "server/mine/Mine.h"
#include "server/talk/Chat.h"

namespace {

constexpr int robbedNotice = 6320, rareMineLostNotice = 6321, avengedNotice = 6327;
constexpr size_t targetCount = 5;
constexpr size_t targetPool = 30;       // players, and as many computer commanders
constexpr int mostLevelDifference = 8;  // between players
constexpr int raidBackground = 8;
constexpr Time computerHarvestInterval = hours(6);
constexpr int raidHours[] = {8, 14, 20};  // of computer commanders
constexpr double raidChance = .4;
constexpr int64_t leastHoursWorthRaiding = 3;

// Computer commanders harvest regularly, each at different times.
void tend(Request& request, PlayerId id) {
  if (!isComputer(request, id)) return;
  const Time now = request.now();
  const Time harvested = now - (now + static_cast<int64_t>(id) * 977) % computerHarvestInterval;
  if (request.player(id).get<Mine>().settled >= harvested) return;
  auto& mine = request.player(id).edit<Mine>();
  mine.stock = mine.spared = 0;
  mine.settled = harvested;
}

// Takes the loot from the victim's mine and returns it.
int64_t rob(Request& request, PlayerId victim, Time now) {
  Player& player = request.player(victim);
  const int64_t loot = plunderOf(openStock(request.tables(), player, now));
  settleMine(request.tables(), player, now);
  auto& mine = player.edit<Mine>();
  mine.stock -= loot;
  mine.spared = mine.stock;
  return loot;
}

FightRecord raidOf(Request& request, PlayerId raider, PlayerId victim, Time now) {
  return {
      .type = BattleType::MinePlunder,
      .place = "普通",
      .gain = std::to_string(plunderOf(openStock(request.tables(), request.player(victim), now))),
      .background = raidBackground,
      .attacker = sideOf(request, raider),
      .defender = sideOf(request, victim)};
}

// Fights the computer commanders' raids that have fallen due since the last call.
void fightRaids(Request& request, PlayerId id) {
  const Tables& tables = request.tables();
  Player& player = request.player(id);
  if (!hasMine(tables, player) || isComputer(request, id)) return;
  const Time now = request.now(), before = player.get<Mine>().raidedUntil;
  Time next = 0;
  for (int64_t day = dayOf(now) - 1; day <= dayOf(now); ++day) {
    for (const int hour : raidHours) {
      const Time due = startOfDay(day) + hours(hour);
      if (due <= std::max(before, now - days(1)) || due > now) continue;
      next = due;
      if (before == 0) continue;  // no raids on the first day
      const int64_t open = openStock(tables, player, due);
      if (open < leastHoursWorthRaiding * mineOutput(tables, player)) continue;
      if (due < player.get<Mine>().settled || !request.random().chance(raidChance)) continue;
      const PlayerId rival = rivalOf(request, id);
      if (rival == PlayerId{}) continue;
      FightRecord record = raidOf(request, rival, id, due);
      record.seed = request.random().next() >> 1;
      const bool won = fight(tables, record).winner == Side::Attacker;
      const int64_t loot = won ? rob(request, id, due) : 0;
      if (loot > 0) request.credit(rival, {{loot, AwardType::Silver, 0}});
      tellOfRaid(request, {.raider = rival,
                           .victim = id,
                           .time = due,
                           .fight = request.keepFight(record),
                           .succeeded = won,
                           .loot = loot});
    }
  }
  if (next > before) player.edit<Mine>().raidedUntil = next;
}

// The richest of several random mines; the player's raiding level gives their number.
PlayerId findTarget(Request& request, const std::vector<PlayerId>& pool) {
  const int choice =
      request.tables().of<MineLevel>().at(request.player().get<Mine>().plundering).choice;
  PlayerId best{};
  int64_t most = -1;
  for (int tries = 0; tries < choice && !pool.empty(); ++tries) {
    const PlayerId id = request.random().pick(pool);
    tend(request, id);
    const int64_t stock = openStock(request.tables(), request.player(id), request.now());
    if (stock > most) best = id, most = stock;
  }
  return best;
}

// Possible targets: players of about the same level, and computer commanders.
std::vector<PlayerId> rivals(Request& request) {
  const int level = request.player().get<Commander>().level;
  const auto hasMine = [&](int level) { return isOpen(request.tables(), "mine", level); };
  std::vector<PlayerId> pool = computersNear(request, level, targetPool);
  std::erase_if(pool, [&](PlayerId id) { return !hasMine(levelOfComputer(request, id)); });
  for (const Outline& player : outlinesOf(request, request.drawPlayers(targetPool))) {
    if (player.id != request.playerId() && hasMine(player.level) &&
        std::abs(player.level - level) <= mostLevelDifference) {
      pool.push_back(player.id);
    }
  }
  return pool;
}

void fillTargets(Request& request) {
  std::vector<PlayerId> targets = request.player().get<Mine>().targets;
  std::vector<PlayerId> pool = rivals(request);
  std::erase_if(pool, [&](PlayerId id) {
    return std::find(targets.begin(), targets.end(), id) != targets.end();
  });
  while (targets.size() < targetCount && !pool.empty()) {
    targets.push_back(findTarget(request, pool));
    std::erase(pool, targets.back());
  }
  request.player().edit<Mine>().targets = std::move(targets);
}

void answerTargets(Request& request) {
  const Player& player = request.player();
  const auto& mine = player.get<Mine>();
  std::vector<PlayerId> ids;
  for (const auto& [robber, since] : mine.robbers) {
    if (mayTakeRevenge(player, robber, request.now())) ids.push_back(robber);
  }
  for (const PlayerId id : mine.targets) {
    if (std::find(ids.begin(), ids.end(), id) == ids.end()) ids.push_back(id);
  }
  const std::string legion = cardOf(request, request.playerId()).legion;
  std::vector<MineTarget> targets;
  for (const PlayerId id : ids) {
    tend(request, id);
    fightRaids(request, id);
    const Player& other = request.player(id);
    const PlayerCard card = cardOf(request, id);
    const Formation guards = formationOf(request.tables(), other);
    targets.push_back({.id = id,
                       .name = card.name,
                       .head = card.head,
                       .level = card.level,
                       .stock = openStock(request.tables(), other, request.now()),
                       .power = fightPower(guards),
                       .odds = oddsAgainst(request, guards),
                       .revenge = mayTakeRevenge(player, id, request.now()),
                       .sameLegion = !legion.empty() && card.legion == legion});
  }
  request.answer("targets", targets);
}

Outcome harvest(Request& request) {
  needMine(request);
  Player& player = request.player();
  if (const Outcome no = whyNotHarvest(request.tables(), player, request.now())) return no;
  const int64_t silver = mineStock(request.tables(), player, request.now());
  auto& mine = player.edit<Mine>();
  mine.stock = mine.spared = 0;
  mine.settled = request.now();
  request.grant({{silver, AwardType::Silver, 0}});
  request.announce(Act::HarvestedMine);
  return done;
}

Outcome upgrade(Request& request) {
  needMine(request);
  const auto which = request.arg<MineUpgrade>("what");
  if (which != MineUpgrade::Productivity && which != MineUpgrade::Plundering) return notUnderstood;
  Player& player = request.player();
  if (const Outcome no = whyNotUpgrade(request.tables(), player, which, request.now())) return no;
  const MineLevel& next = *nextLevel(request.tables(), player.get<Mine>(), which);
  if (const Outcome no = request.pay(AwardType::Silver, next.price)) return no;
  settleMine(request.tables(), player,
             request.now());  // silver mined so far counts at the old level
  auto& mine = player.edit<Mine>();
  (which == MineUpgrade::Productivity ? mine.productivity : mine.plundering) = next.id;
  return done;
}

Outcome targets(Request& request) {
  needMine(request);
  if (request.player().get<Mine>().targets.size() < targetCount) fillTargets(request);
  answerTargets(request);
  return done;
}

Outcome refreshTargets(Request& request) {
  needMine(request);
  if (const Outcome no = request.pay(AwardType::Energy, targetEnergy)) return no;
  request.player().edit<Mine>().targets.clear();
  fillTargets(request);
  answerTargets(request);
  return done;
}

Outcome raid(Request& request) {
  needMine(request);
  const auto target = request.arg<PlayerId>("target");
  const Time now = request.now();
  const PlayerId id = request.playerId();
  if (const Outcome no = whyNotRaid(request.player(), target, now)) return no;
  tend(request, target);
  fightRaids(request, target);
  // Another player may have raided the mine since, or its owner harvested.
  const Tables& tables = request.tables();
  const int64_t stock = openStock(tables, request.player(target), now);
  if (plunderOf(stock) < mineOutput(tables, request.player(target)) / 60 ||
      stock < request.arg("stock", stock)) {
    return nothingToPlunder;
  }
  FightRecord record = raidOf(request, id, target, now);
  needAsShown(request, fightPower(record.defender.formation));
  FightId number{};
  const bool won = fightOut(request, record, &number).winner == Side::Attacker;
  const int64_t loot = won ? rob(request, target, now) : 0;

  auto& mine = request.player().edit<Mine>();
  const bool isRevenge = mayTakeRevenge(request.player(), target, now);
  if (isRevenge) {
    mine.robbers.erase(target);
    request.announce(Act::RevengedPlunder);
  } else {
    spendDrum(mine, now);
  }
  if (won) {
    std::erase(mine.targets, target);
    fillTargets(request);
  }
  if (loot > 0) request.grant({{loot, AwardType::Silver, 0}});
  tellOfRaid(request, {.raider = id,
                       .victim = target,
                       .time = now,
                       .fight = number,
                       .succeeded = won,
                       .loot = loot,
                       .isRevenge = isRevenge});
  request.announce(Act::PlunderedMine);
  return done;
}

const Upkeep raids{[](Request& request) { fightRaids(request, request.playerId()); }};

const Feature mine{{"mine.harvest", harvest},
                   {"mine.upgrade", upgrade},
                   {"mine.targets", targets},
                   {"mine.refresh_targets", refreshTargets},
                   {"mine.raid", raid}};

}  // namespace

void needMine(Request& request) {
  if (!hasMine(request.tables(), request.player())) throw Refused{featureClosed};
}

void tellOfRaid(Request& request, const Raid& raid) {
  const auto tell = [&](PlayerId to, PlayerId other) {
    if (isComputer(request, to)) return;
    auto& raids = request.player(to).edit<MineNews>().raids;
    // Raids by computer commanders are fought later than they fell due.
    const auto older =
        std::ranges::find_if(raids, [&](const RaidNews& news) { return news.time <= raid.time; });
    raids.insert(older, {.time = raid.time,
                         .fight = static_cast<int64_t>(raid.fight),
                         .other = other,
                         .name = request.player(other).get<Commander>().name,
                         .isOwn = to == raid.raider,
                         .succeeded = raid.succeeded,
                         .silver = raid.loot,
                         .rareMine = raid.rareMine});
    if (raids.size() > MineNews::kept) raids.pop_back();
  };
  tell(raid.raider, raid.victim);
  tell(raid.victim, raid.raider);
  if (!raid.succeeded || isComputer(request, raid.victim)) return;
  notify(request, raid.victim, raid.rareMine ? NoticeKind::Mine : NoticeKind::Plunder,
         raid.rareMine    ? rareMineLostNotice
         : raid.isRevenge ? avengedNotice
                          : robbedNotice,
         {request.player(raid.raider).get<Commander>().name, std::to_string(raid.loot)},
         raid.rareMine ? ModuleType::RareMine : ModuleType::Mine, raid.fight, raid.time);
  if (raid.isRevenge) return;
  auto& robbers = request.player(raid.victim).edit<Mine>().robbers;
  std::erase_if(robbers,
                [&](auto& robber) { return robber.second + revengeTime <= request.now(); });
  robbers[raid.raider] = raid.time;
}

PlayerId rivalOf(Request& request, PlayerId player) {
  const int level = request.player(player).get<Commander>().level;
  const auto near = computersNear(request, level, 1);
  return near.empty() ? PlayerId{} : near.front();
}
