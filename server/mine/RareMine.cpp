#include "rules/mine/RareMine.h"

#include <algorithm>

#include "rules/garage/TankStrength.h"
#include "server/Mail.h"
#include "server/battle/Fights.h"
#include "server/mine/Mine.h"
#include "server/talk/Chat.h"

namespace {

constexpr int background = 5;
constexpr int fullMineMail = 6010;
constexpr double attackChance = .4;  // that a computer commander attacks a player's mine

struct Hold {
  PlayerId player{};  // unset: the mine's own owner is back since `since`
  Time since = 0;
  Deadline attack;  // time of a computer commander's attack, 0 for none

  void fields(auto& f) { f("player", player), f("since", since), f("attack", attack); }
};

// Mines that players hold or have held.
struct RareMines {
  static constexpr const char* section = "rareMines";
  std::map<int, Hold> holds;
  void fields(auto& f) { f("holds", holds); }
};

Hold holdOf(Request& request, int mine) {
  const auto& holds = request.district().get<RareMines>().holds;
  const auto hold = holds.find(mine);
  return hold == holds.end() ? Hold{} : hold->second;
}

const MineOwner* ownerOf(const Tables& tables, int mine, Time now) {
  if (placeOf(mine) == minesInArea) return nullptr;  // the last place of an area has no owner
  const auto areas = mineAreas(tables);
  const auto& owners = areas.at(static_cast<size_t>(areaOf(mine) - 1)).owners;
  // If an area has more owners than mines, they take turns by day.
  const auto turn = static_cast<size_t>(dayOf(now)) * (minesInArea - 1) + placeOf(mine) - 1;
  return owners[turn % owners.size()];
}

// Owners of the game harvest like players, each at a different time.
Time ownerSince(int mine, const Hold& hold, Time now) {
  const Time round = now - (now + mine * Time{1237}) % longestHold;
  return std::max(round, hold.since);
}

int mineIn(Request& request) {
  const auto mine = request.arg<int>("mine");
  const auto areas = static_cast<int>(mineAreas(request.tables()).size());
  if (mine < 1 || mine > areas * minesInArea) throw Refused{noSuchMine};
  return mine;
}

void release(Request& request, int mine, Time when) {
  auto& holds = request.district().edit<RareMines>().holds;
  request.player(holds.at(mine).player).edit<Mine>().rareMine = 0;
  holds[mine] = {.since = when};
}

// A mine's earnings. A full mine also brings a random event.
struct Yield {
  AwardList awards;
  int event = 0;
  AwardList eventGain;  // on top of them
};

Yield yieldOf(Request& request, int mine, Time since) {
  const int64_t earned = rareEarnings(request.tables(), mine, since, request.now());
  Yield yield;
  if (earned > 0) yield.awards = {{earned, AwardType::Silver, 0}};
  if (earned < rareCap(request.tables(), mine)) return yield;
  const MineEvent& event =
      request.random().pick(request.tables().of<MineEvent>().rows(), &MineEvent::weight);
  yield.event = event.id;
  yield.eventGain = event.gain(earned);
  return yield;
}

void give(Request& request, const Yield& yield) {
  if (!yield.awards.empty()) request.grant(yield.awards);
  if (yield.event == 0) return;
  request.answer("event", yield.event);
  request.answer("eventGain", request.credit(request.playerId(), yield.eventGain));
}

void answerAttack(Request& request, int mine, const Hold& hold) {
  const PlayerId rival = rivalOf(request, hold.player);
  request.district().edit<RareMines>().holds.at(mine).attack = {};
  if (rival == PlayerId{}) return;
  FightRecord record{.type = BattleType::RareMine,
                     .place = request.player(hold.player).get<Commander>().name,
                     .background = background,
                     .seed = request.random().next() >> 1,
                     .attacker = sideOf(request, rival),
                     .defender = sideOf(request, hold.player)};
  const bool lost = fight(request.tables(), record).winner == Side::Attacker;
  const int64_t loot = lost ? rareEarnings(request.tables(), mine, hold.since, hold.attack) : 0;
  if (loot > 0) request.credit(rival, {{loot, AwardType::Silver, 0}});
  tellOfRaid(request, {.raider = rival,
                       .victim = hold.player,
                       .time = hold.attack,
                       .fight = request.keepFight(record),
                       .succeeded = lost,
                       .loot = loot,
                       .rareMine = mine});
  if (lost) release(request, mine, hold.attack);
}

// Applies what has fallen due: a computer commander's attack, and the longest time for which a
// player may hold a mine.
void settle(Request& request, int mine) {
  Hold hold = holdOf(request, mine);
  if (hold.player == PlayerId{}) return;
  if (hold.attack && hold.attack <= request.now()) {
    answerAttack(request, mine, hold);
    hold = holdOf(request, mine);
  }
  if (hold.player == PlayerId{} || request.now() < hold.since + longestHold) return;
  Yield yield = yieldOf(request, mine, hold.since);
  add(yield.awards, yield.eventGain);
  post(request, hold.player, fullMineMail, {}, yield.awards);
  request.announce({hold.player, Act::HarvestedRareMine});
  release(request, mine, hold.since + longestHold);
}

void hold(Request& request, int mine) {
  Player& player = request.player();
  auto& own = player.edit<Mine>();
  own.rareMine = mine;
  own.rareSince = request.now();
  own.rareTaken.add(request.now());
  Hold hold{.player = request.playerId(), .since = request.now()};
  if (request.random().chance(attackChance)) {
    hold.attack = {hold.since + minutes(request.random().between(20, minutesToFull - 5)),
                   hold.since};
  }
  request.district().edit<RareMines>().holds[mine] = hold;
}

RareMineState stateOf(Request& request, int mine) {
  const Tables& tables = request.tables();
  const Hold hold = holdOf(request, mine);
  RareMineState state{.mine = mine, .player = hold.player, .since = hold.since};
  if (hold.player != PlayerId{}) {
    const PlayerCard card = cardOf(request, hold.player);
    state.name = card.name;
    state.level = card.level;
    state.legion = card.legion;
    state.power = fightPower(formationOf(tables, request.player(hold.player)));
  } else if (const MineOwner* owner = ownerOf(tables, mine, request.now())) {
    state.owner = owner->id;
    state.name = owner->name;
    state.level = owner->level;
    state.power = fightPower(formationOf(tables.of<Monster>("mining_monster"), owner->defenders));
    state.since = ownerSince(mine, hold, request.now());
  }
  return state;
}

Outcome area(Request& request) {
  needMine(request);
  const auto number = request.arg<int>("area");
  const auto areas = mineAreas(request.tables());
  if (number < 1) return noSuchMine;
  if (number > static_cast<int>(areas.size())) return lastMineArea;
  std::vector<RareMineState> mines;
  for (int place = 1; place <= minesInArea; ++place) {
    const int mine = mineAt(number, place);
    settle(request, mine);
    mines.push_back(stateOf(request, mine));
  }
  request.answer("mines", mines);
  return done;
}

// Takes a free mine, or fights for it. "player" or "owner" is the holder whom the client shows.
Outcome occupy(Request& request) {
  needMine(request);
  const int mine = mineIn(request);
  const auto seen = request.arg<PlayerId>("player");
  const auto seenOwner = request.arg<int>("owner");
  settle(request, mine);
  const RareMineState state = stateOf(request, mine);
  if (state.player == request.playerId()) return ownMine;
  if (state.player != seen || state.owner != seenOwner) return holderChanged;
  const auto earnedSince = [&](Time since) {
    return rareEarnings(request.tables(), mine, since, request.now());
  };
  const Time shown = std::max(Time{0}, request.arg("since", state.since));
  const bool isEmptied = earnedSince(state.since) < earnedSince(shown);
  if (isEmptied && !state.isFree()) return nothingToPlunder;
  needAsShown(request, state.power);
  if (const Outcome no = whyNotOccupy(request.player(), request.now())) return no;
  if (const Outcome no = request.pay(AwardType::Energy, attackEnergy)) return no;
  if (state.isFree()) {
    hold(request, mine);
    return done;
  }

  const Tables& tables = request.tables();
  FightRecord record{.type = BattleType::RareMine,
                     .place = state.name,
                     .background = background,
                     .attacker = sideOf(request, request.playerId())};
  record.defender = state.owner ? sideOf(tables.of<Monster>("mining_monster"),
                                         tables.of<MineOwner>().at(state.owner).defenders,
                                         state.name, state.level)
                                : sideOf(request, state.player);
  FightId number{};
  const bool won = fightOut(request, record, &number).winner == Side::Attacker;
  const int64_t earned = rareEarnings(tables, mine, state.since, request.now());
  if (state.player != PlayerId{}) {
    tellOfRaid(request, {.raider = request.playerId(),
                         .victim = state.player,
                         .time = request.now(),
                         .fight = number,
                         .succeeded = won,
                         .loot = won ? earned : 0,
                         .rareMine = mine});
  }
  if (!won) return done;
  give(request, yieldOf(request, mine, state.since));
  if (state.player != PlayerId{}) release(request, mine, request.now());
  hold(request, mine);
  return done;
}

Outcome collect(Request& request) {
  needMine(request);
  const int mine = mineIn(request);
  settle(request, mine);
  const Hold hold = holdOf(request, mine);
  if (hold.player != request.playerId()) return notYourRareMine;
  const Yield yield = yieldOf(request, mine, hold.since);
  give(request, yield);
  if (yield.event) request.announce(Act::HarvestedRareMine);
  release(request, mine, request.now());
  return done;
}

const Upkeep rareMine{[](Request& request) {
  if (const int mine = request.player().get<Mine>().rareMine) settle(request, mine);
}};

const Feature rareMines{
    {"rare_mine.area", area}, {"rare_mine.occupy", occupy}, {"rare_mine.collect", collect}};

}  // namespace
