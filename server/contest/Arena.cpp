#include "rules/contest/Arena.h"

#include <algorithm>

#include "rules/RandomName.h"
#include "rules/Unlocks.h"
#include "rules/garage/TankStrength.h"
#include "server/Attempts.h"
#include "server/ComputerCommanders.h"
#include "server/Mail.h"
#include "server/Notice.h"
#include "server/Ranking.h"
#include "server/battle/Fights.h"
#include "server/talk/Broadcast.h"
#include "server/talk/Profile.h"

namespace {

constexpr int kDailyAward = 6003, kClimbed = 6005, kWelcome = 6006, kPlaceLost = 6322;
constexpr int kBackground = 6;        // a city
constexpr int kNight = 4;             // the hour at which others have come for a place
constexpr int64_t kNightsMissed = 3;  // that still count for whoever was away
constexpr int kRivals = 2;            // a night
constexpr double kRivalChance = .6;
constexpr int kComputerFights = 12;  // a night, among themselves

// The best computer commanders share the top. The others are scattered over the lower places: side
// by side all of them would hold the best ones, however weak.
constexpr int64_t kTogether = 30, kScattered = 500;

int64_t startOf(int64_t number) {
  const int64_t behind = number - kTogether;
  return behind <= 0 ? number : kScattered + behind * behind / 2;
}

RankRow strangerAt(const Tables& tables, int64_t place) {
  RankRow stranger = strangerOf(tables, static_cast<uint64_t>(place));
  stranger.level = arenaStageAt(tables, place).level;
  return stranger;
}

const Ranking ladder{{.name = "arena",
                      .closing = Closing::Daily,
                      .hour = 22,
                      .byPlace = true,
                      .awards = "arena_daily_award",
                      .mail = kDailyAward,
                      .stranger = strangerAt}};

PlayerId holderOf(Request& request, int64_t place) {
  return PlayerId{ladder.holderOf(request, place).value_or(0)};
}

// Whoever stands on that place, be it nobody's.
FightSide sideAt(Request& request, int64_t place) {
  const PlayerId holder = holderOf(request, place);
  if (holder != PlayerId{}) return sideOf(request, holder);
  const Tables& tables = request.tables();
  const RankRow stranger = strangerAt(tables, place);
  return {stranger.name, stranger.level, stranger.head,
          formationOf(tables.of<Monster>("arena_monster"), arenaStageAt(tables, place).enemies)};
}

ArenaOpponent opponentAt(Request& request, int64_t place) {
  const FightSide side = sideAt(request, place);
  ArenaOpponent opponent{.place = place,
                         .player = holderOf(request, place),
                         .name = side.name,
                         .power = fightPower(side.formation)};
  for (const auto& fighter : side.formation) {
    if (fighter) opponent.tanks.push_back(fighter->tank);
  }
  return opponent;
}

void answerOpponents(Request& request) {
  auto& arena = request.player().edit<Arena>();
  arena.offered = drawArenaPlaces(arena.place, request.random());
  std::vector<ArenaOpponent> opponents;
  for (const int64_t place : arena.offered) opponents.push_back(opponentAt(request, place));
  request.answer("opponents", opponents);
}

// What the player's own state says of a place follows the ladder's.
void showPlace(Request& request, PlayerId id) {
  if (isComputer(request, id)) return;
  request.player(id).edit<Arena>().place = ladder.placeOf(request, id).value_or(0);
}

void move(Request& request, PlayerId id, int64_t place) {
  const PlayerId holder = holderOf(request, place);
  ladder.take(request, id, place);
  showPlace(request, id);
  if (holder != PlayerId{}) showPlace(request, holder);
}

void tellOfLoss(Request& request, PlayerId loser, const std::string& winner) {
  if (isComputer(request, loser)) return;
  notify(request, loser, NoticeKind::Fight, kPlaceLost,
         {winner, std::to_string(request.player(loser).get<Arena>().place)}, ModuleType::Arena);
}

void join(Request& request) {
  // The strongest of the computer's commanders are there before anybody else.
  if (holderOf(request, 1) == PlayerId{}) {
    int64_t number = 0;
    for (const PlayerId id : computerCommanders(request)) {
      ladder.enter(request, id, startOf(++number));
    }
  }
  const PlayerId id = request.playerId();
  ladder.enter(request, id, lastArenaPlace);
  auto& arena = request.player().edit<Arena>();
  arena.place = arena.best = ladder.placeOf(request, id).value();
  arena.night = dayOf(request.now(), kNight);
  post(request, id, kWelcome, {std::to_string(arena.place)});
}

void needArena(Request& request) {
  if (!isOpen(request.tables(), "arena", request.player().get<Commander>().level)) {
    throw Refused{featureClosed};
  }
  if (request.player().get<Arena>().place == 0) join(request);
}

Outcome open(Request& request) {
  needArena(request);
  answerOpponents(request);
  return done;
}

void payClimb(Request& request) {
  auto& arena = request.player().edit<Arena>();
  if (arena.place >= arena.best) return;
  const Tables& tables = request.tables();
  const int64_t gained = arena.best - arena.place;
  const int64_t diamonds =
      arenaClimbAward(tables, arena.place) - arenaClimbAward(tables, arena.best);
  arena.best = arena.place;
  request.announce(Act::ReachedArenaPlace, arena.place);
  if (diamonds == 0) return;
  post(request, request.playerId(), kClimbed, {std::to_string(arena.best), std::to_string(gained)},
       {{diamonds, AwardType::Diamond, 0}});
}

Outcome challenge(Request& request) {
  needArena(request);
  const auto place = request.arg<int64_t>("place");
  const auto opponent = request.arg<PlayerId>("player");
  const PlayerId id = request.playerId();
  if (const Outcome no = whyNotChallenge(request.tables(), request.player(), request.now())) {
    return no;
  }
  const std::vector<int64_t> offered = request.player().get<Arena>().offered;
  // Somebody may have been quicker. Nobody fights another opponent than the one they chose.
  if (std::find(offered.begin(), offered.end(), place) == offered.end() || opponent == id ||
      holderOf(request, place) != opponent) {
    return arenaPlaceChanged;
  }
  FightRecord record{.type = BattleType::Arena,
                     .background = kBackground,
                     .attacker = sideOf(request, id),
                     .defender = sideAt(request, place)};
  record.place = record.defender.name;
  const bool won = fightOut(request, record).winner == Side::Attacker;
  auto& arena = request.player().edit<Arena>();
  arena.attempts.spend(arenaTerms, request.now());
  request.announce(Act::ChallengedArena);
  if (won) {
    ++arena.wins;
    request.announce(Act::WonArena);
    if (place < arena.place) {
      move(request, id, place);
      payClimb(request);
      if (opponent != PlayerId{}) tellOfLoss(request, opponent, record.attacker.name);
    }
  }
  answerOpponents(request);
  return done;
}

Outcome buy(Request& request) {
  needArena(request);
  return buyAttempt<Arena>(request, arenaTerms);
}

Outcome drawCard(Request& request) {
  if (const Outcome no = whyNotDrawArenaCard(request.player())) return no;
  std::vector<ArenaCard> pool = request.tables().of<ArenaCard>().rows();
  const auto draw = [&] {
    ArenaCard& drawn = request.random().pick(pool, &ArenaCard::weight);
    const ArenaCard card = drawn;
    drawn = pool.back();
    pool.pop_back();
    return card;
  };
  const ArenaCard card = draw();
  request.player().edit<Arena>().wins -= winsForCard;
  request.grant(card.award);
  if (card.isNews) {
    broadcast(request, BroadcastModel::Event::DrewArenaCard, card.id,
              {request.player().get<Commander>().name});
  }
  AwardList others;  // that lay beside it
  while (others.size() + 1 < arenaCards) others.push_back(draw().award.front());
  request.answer("others", others);
  return done;
}

// One of those behind comes for the player's place.
void meetRival(Request& request, PlayerId id) {
  Random& random = request.random();
  const int64_t own = request.player(id).get<Arena>().place;
  const int64_t from = own + random.between(1, 3 + own / 20);
  const PlayerId rival = holderOf(request, from);
  if (rival != PlayerId{} && !isComputer(request, rival)) return;  // people come by themselves
  const FightSide attacker = sideAt(request, from);
  const Formation defender = formationOf(request.tables(), request.player(id));
  const auto report = fight(request.tables(), attacker.formation, defender, random.next() >> 1);
  if (report.winner != Side::Attacker) return;
  move(request, id, from);
  tellOfLoss(request, id, attacker.name);
}

const Upkeep nights{[](Request& request) {
  const PlayerId id = request.playerId();
  const auto& arena = request.player().get<Arena>();
  const int64_t today = dayOf(request.now(), kNight);
  if (arena.place == 0 || arena.night >= today) return;
  const int64_t missed = std::min(kNightsMissed, today - arena.night);
  request.player().edit<Arena>().night = today;
  for (int64_t rival = 0; rival < missed * kRivals; ++rival) {
    if (request.random().chance(kRivalChance)) meetRival(request, id);
  }
}};

// The computer's commanders fight among themselves, so that the top isn't always the same.
const DailyJob computers{"arena.computers", kNight, [](Request& request) {
                           if (holderOf(request, 1) == PlayerId{}) return;
                           Random& random = request.random();
                           for (int count = 0; count < kComputerFights; ++count) {
                             const int64_t from = random.between(2, kTogether);
                             const int64_t to = std::max<int64_t>(1, from - random.between(1, 10));
                             const PlayerId attacker = holderOf(request, from);
                             const PlayerId defender = holderOf(request, to);
                             if (attacker == PlayerId{} || defender == PlayerId{}) continue;
                             if (!isComputer(request, attacker)) continue;
                             if (!isComputer(request, defender)) continue;
                             const auto report =
                                 fight(request.tables(), sideOf(request, attacker).formation,
                                       sideOf(request, defender).formation, random.next() >> 1);
                             if (report.winner == Side::Attacker) {
                               ladder.take(request, attacker, to);
                             }
                           }
                         }};

const ProfilePart profile{[](Request& request, PlayerId id, Profile& profile) {
  profile.place = ladder.placeOf(request, id).value_or(0);
}};

const Feature arena{{"arena.open", open},
                    {"arena.challenge", challenge},

                    {"arena.buy_attempt", buy},
                    {"arena.draw_card", drawCard}};

}  // namespace
