#include "rules/contest/Olympics.h"

#include "rules/EventStock.h"
#include "server/Attempts.h"
#include "server/Offer.h"
#include "server/contest/Duel.h"

namespace {

constexpr int olympicMail = 6043;
constexpr int olympicBackground = 5;

const Ranking games{
    {.name = "olympics",
     .closing = Closing::WithEvent,
     .event = &olympics,
     .awards = "junaohui_rank",
     .mail = olympicMail,
     .competitors = {.count = 500,
                     .lowest = olympicLevel,
                     .highest = 166,
                     .score = [](int level) { return int64_t{85} + level * level / 28; },
                     .step = easyPoints}}};

Olympics& stateNow(Request& request) {
  const auto run = olympics.run(request.tables(), request.player(), request.now());
  if (!run) throw Refused{eventOver};
  return editState<Olympics>(request.player(), *run);
}

Outcome openOlympics(Request& request) {
  auto offered = keepDuels(request, games, stateNow(request).offered);
  stateNow(request).offered = std::move(offered);
  return done;
}

Outcome compete(Request& request) {
  if (const Outcome no = whyNotCompete(request.tables(), request.player(), request.now())) {
    return no;
  }
  const std::vector<DuelOpponent> offered = stateNow(request).offered;
  const auto chosen = request.arg<size_t>("opponent");
  if (chosen >= offered.size()) return notUnderstood;
  if (!isAsDrawn(request, offered[chosen])) return opponentChanged;
  const bool won = fightDuel(request, offered[chosen], BattleType::Olympics, olympicBackground);
  games.add(request, request.playerId(), won ? offered[chosen].points : 0);
  request.grant({gladiatorCoins(won ? coinsForWin : coinsForDefeat)});
  auto& state = stateNow(request);
  state.attempts.spend(olympicTerms, request.now());
  if (won) state.points += offered[chosen].points;
  state.offered = drawDuels(request, games);
  request.announce(Act::FoughtOlympics);
  return done;
}

Outcome buy(Request& request) {
  stateNow(request);
  return buyAttempt<EachRun<Olympics>, olympicTerms>(request);
}

// All players of the district buy from one stock.
const ShopKeeper keeper{
    "olympic_shop", [](Request& request, const Offer& offer, int64_t count) -> Outcome {
      const auto run = olympicPeriod(request.tables(), request.district(), request.now());
      if (!run || !offer.stock) return done;
      auto& stock = request.district().edit<EventStock>();
      stock.add(*run, olympicStock(offer.id), count);
      return done;
    }};

const Feature feature{
    {"olympics.open", openOlympics}, {"olympics.compete", compete}, {"olympics.buy_attempt", buy}};

}  // namespace
