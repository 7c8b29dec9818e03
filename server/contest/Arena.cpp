#include "rules/contest/Arena.h"

#include <algorithm>

#include "rules/RandomName.h"
#include "rules/Ranking.h"
#include "rules/Unlocks.h"
#include "rules/garage/TankStrength.h"
#include "server/Attempts.h"
#include "server/ComputerCommanders.h"
#include "server/Mail.h"
#include "server/Notice.h"
#include "server/PlaceRanking.h"
#include "server/battle/Fights.h"
#include "server/talk/Broadcast.h"
#include "server/talk/Profile.h"
#include "server/upgrade/EarlierVersions.h"

namespace {

const Tables::Shared<RankBandAward> dailyAwards{"arena_daily_award"};

constexpr int dailyAwardMail = 6003, climbedMail = 6005, welcomeMail = 6006, placeLostNotice = 6322;
constexpr int arenaBackground = 6;
constexpr int64_t mostMissedEvenings = 30;
constexpr int64_t mostMissedNights = 3;
constexpr int rivalsPerNight = 2;
constexpr double rivalChance = .6;
constexpr int computerFightsPerNight = 12;

// The best computer commanders hold the top places. The others are spread over the lower ones, so
// that weak ones don't stand near the top.
constexpr int64_t computersAtTheTop = 30, firstScatteredPlace = 500;

int64_t startOf(int64_t number) {
  const int64_t behind = number - computersAtTheTop;
  return behind <= 0 ? number : firstScatteredPlace + behind * behind / 2;
}

Formation formationAt(const Tables& tables, int64_t place) {
  return formationOf(tables.of<Monster>("arena_monster"), arenaStageAt(tables, place).enemies);
}

RankRow strangerAt(const Tables& tables, int64_t place) {
  RankRow stranger = strangerOf(tables, static_cast<uint64_t>(place));
  // A stage's own level only says from when on it is met.
  for (const auto& fighter : formationAt(tables, place)) {
    if (fighter) stranger.level = std::max(stranger.level, fighter->level);
  }
  return stranger;
}

const PlaceRanking ladder{"arena", strangerAt};

PlayerId holderOf(Request& request, int64_t place) {
  return ladder.holderOf(request, place).value_or(PlayerId{});
}

// A place that no player or computer commander holds has a made-up opponent.
FightSide sideAt(Request& request, int64_t place) {
  const PlayerId holder = holderOf(request, place);
  if (holder != PlayerId{}) return sideOf(request, holder);
  const Tables& tables = request.tables();
  const RankRow stranger = strangerAt(tables, place);
  return {stranger.name, stranger.level, stranger.head, formationAt(tables, place)};
}

ArenaOpponent opponentAt(Request& request, int64_t place) {
  const FightSide side = sideAt(request, place);
  ArenaOpponent opponent{.place = place,
                         .player = holderOf(request, place),
                         .name = side.name,
                         .power = fightPower(side.formation),
                         .odds = oddsAgainst(request, side.formation)};
  for (const auto& fighter : side.formation) {
    if (fighter) opponent.tanks.push_back(fighter->tank);
  }
  return opponent;
}

void answerOpponents(Request& request) {
  auto& arena = request.player().edit<Arena>();
  if (arena.place <= arena.lost) arena.lost = 0;
  arena.offered = drawArenaPlaces(arena.place, arena.lost, request.random());
  std::vector<ArenaOpponent> opponents;
  for (const int64_t place : arena.offered) opponents.push_back(opponentAt(request, place));
  request.answer("opponents", opponents);
}

// Copies the place from the ladder into the player's state.
void showPlace(Request& request, PlayerId id) {
  if (isComputer(request, id)) return;
  request.player(id).edit<Arena>().place = ladder.placeOf(request, id).value_or(0);
}

// When a player's awards were paid last, for all evenings until then.
struct EveningsPaid {
  static constexpr const char* section = "_arenaEvenings";
  Time last = 0;
  void fields(auto& f) { f("last", last); }
};

// Pays for all evenings since the last time: when the player comes, and before the place changes.
void payEvenings(Request& request, PlayerId id) {
  if (isComputer(request, id)) return;
  const int64_t place = request.player(id).get<Arena>().place;
  if (place == 0) return;
  const int64_t today = dayOf(request.now(), arenaAwardHour);
  const Time paid = request.player(id).get<EveningsPaid>().last;
  const int64_t last =
      paid ? dayOf(paid, arenaAwardHour) : lastPaidEvening(request, id).value_or(today);
  if (paid && last >= today) return;
  request.player(id).edit<EveningsPaid>().last = request.now();
  const AwardList awards = awardOfPlace(request.tables(), "arena_daily_award", place);
  // Whoever stays away gets no more if others took places meanwhile, which pays in between.
  const int64_t seen = dayOf(request.player(id).get<Commander>().lastLogin, arenaAwardHour);
  const int64_t due = std::min(today, seen + mostMissedEvenings) - last;
  for (int64_t day = today - due + 1; day <= today; ++day) {
    deliver(request, id,
            {.time = startOfDay(day, arenaAwardHour),
             .body = dailyAwardMail,
             .parameters = {std::to_string(place)},
             .awards = awards});
  }
}

void move(Request& request, PlayerId id, int64_t place) {
  const PlayerId holder = holderOf(request, place);
  payEvenings(request, id);
  if (holder != PlayerId{}) payEvenings(request, holder);
  ladder.take(request, id, place);
  showPlace(request, id);
  if (holder != PlayerId{}) showPlace(request, holder);
}

void tellOfLoss(Request& request, PlayerId loser, int64_t place, const std::string& winner,
                FightId fight) {
  if (isComputer(request, loser)) return;
  request.player(loser).edit<Arena>().lost = place;
  notify(request, loser, NoticeKind::Fight, placeLostNotice,
         {winner, std::to_string(request.player(loser).get<Arena>().place)}, ModuleType::Arena,
         fight);
}

void join(Request& request) {
  // The first player to join finds the computer commanders in their places.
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
  arena.night = dayOf(request.now(), rivalHour);
  request.player().edit<EveningsPaid>().last = request.now();
  post(request, id, welcomeMail, {std::to_string(arena.place)});
}

void needArena(Request& request) {
  if (!isOpen(request.tables(), "arena", request.player().get<Commander>().level)) {
    throw Refused{featureClosed};
  }
  if (request.player().get<Arena>().place == 0) join(request);
}

Outcome openArena(Request& request) {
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
  post(request, request.playerId(), climbedMail,
       {std::to_string(arena.best), std::to_string(gained)}, {{diamonds, AwardType::Diamond, 0}});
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
  // Places may have changed since. The player fights only the opponent they have chosen.
  if (std::find(offered.begin(), offered.end(), place) == offered.end() || opponent == id ||
      holderOf(request, place) != opponent) {
    return arenaPlaceChanged;
  }
  FightRecord record{.type = BattleType::Arena,
                     .background = arenaBackground,
                     .attacker = sideOf(request, id),
                     .defender = sideAt(request, place)};
  needAsShown(request, fightPower(record.defender.formation));
  record.place = record.defender.name;
  FightId number{};
  const bool won = fightOut(request, record, &number).winner == Side::Attacker;
  auto& arena = request.player().edit<Arena>();
  arena.attempts.spend(arenaTerms, request.now());
  request.announce(Act::ChallengedArena);
  if (won) {
    ++arena.wins;
    request.announce(Act::WonArena);
    if (place < arena.place) {
      move(request, id, place);
      payClimb(request);
      if (opponent != PlayerId{})
        tellOfLoss(request, opponent, place, record.attacker.name, number);
    }
  }
  answerOpponents(request);
  return done;
}

Outcome buyChallenge(Request& request) {
  needArena(request);
  return buyAttempt<Arena, arenaTerms>(request);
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
  AwardList others;  // of the cards not drawn
  while (others.size() + 1 < arenaCards) others.push_back(draw().award.front());
  request.answer("others", others);
  return done;
}

// An opponent of the game challenges the player from a lower place. Players do so themselves.
void meetRival(Request& request, PlayerId id) {
  Random& random = request.random();
  const int64_t own = request.player(id).get<Arena>().place;
  const int64_t from = own + random.between(1, 3 + own / 20);
  const PlayerId rival = holderOf(request, from);
  if (rival != PlayerId{} && !isComputer(request, rival)) return;
  FightRecord record{.type = BattleType::Arena,
                     .background = arenaBackground,
                     .seed = random.next() >> 1,
                     .attacker = sideAt(request, from),
                     .defender = sideOf(request, id)};
  if (fight(request.tables(), record).winner != Side::Attacker) return;
  move(request, id, from);
  tellOfLoss(request, id, own, record.attacker.name, request.keepFight(record));
}

const Upkeep nights{[](Request& request) {
  const PlayerId id = request.playerId();
  const auto& arena = request.player().get<Arena>();
  const int64_t today = dayOf(request.now(), rivalHour);
  if (arena.place == 0 || isToday(arena.night, request.now())) return;
  const int64_t missed = std::min(mostMissedNights, today - arena.night);
  request.player().edit<Arena>().night = today;
  for (int64_t rival = 0; rival < missed * rivalsPerNight; ++rival) {
    if (request.random().chance(rivalChance)) meetRival(request, id);
  }
}};

const Upkeep awards{[](Request& request) { payEvenings(request, request.playerId()); }};
const DailyJob evening{"arena.evening", arenaAwardHour, [](Request& request, Portion& portion) {
                         for (const PlayerId id : request.playersOnline()) {
                           const auto number = static_cast<int64_t>(id);
                           if (!portion.at.empty() && number <= portion.at[0]) continue;
                           if (!portion.goesOn()) return;
                           portion.at = {number};
                           payEvenings(request, id);
                         }
                       }};

// Computer commanders challenge each other, so that the top places change.
void fightAmongComputers(Request& request) {
  Random& random = request.random();
  const int64_t from = random.between(2, computersAtTheTop);
  const int64_t to = std::max<int64_t>(1, from - random.between(1, 10));
  const PlayerId attacker = holderOf(request, from);
  const PlayerId defender = holderOf(request, to);
  if (attacker == PlayerId{} || defender == PlayerId{}) return;
  if (!isComputer(request, attacker) || !isComputer(request, defender)) return;
  const auto report = fight(request.tables(), sideOf(request, attacker).formation,
                            sideOf(request, defender).formation, random.next() >> 1);
  if (report.winner == Side::Attacker) ladder.take(request, attacker, to);
}

const DailyJob computers{"arena.computers", rivalHour, [](Request& request, Portion& portion) {
                           if (holderOf(request, 1) == PlayerId{}) return;
                           int64_t fights = portion.at.empty() ? 0 : portion.at[0];
                           for (; fights < computerFightsPerNight; ++fights) {
                             if (!portion.goesOn()) return;
                             portion.at = {fights + 1};
                             fightAmongComputers(request);
                           }
                         }};

const ProfilePart profile{[](Request& request, PlayerId id, Profile& profile) {
  profile.place = ladder.placeOf(request, id).value_or(0);
}};

const Feature arena{{"arena.open", openArena},
                    {"arena.challenge", challenge},
                    {"arena.buy_attempt", buyChallenge},
                    {"arena.draw_card", drawCard}};

}  // namespace
