#include "rules/contest/CrossServer.h"

#include <algorithm>

#include "rules/Items.h"
#include "server/Attempts.h"
#include "server/Mail.h"
#include "server/contest/Duel.h"

namespace {

constexpr int placeAwardMail = 6045, betAwardMail = 6047;
constexpr int background = 2;
constexpr size_t mostGifts = 100;
constexpr Time giftExpiresAfter = days(7);

const Ranking places{
    {.name = "cross_server",
     .closing = Closing::Daily,
     .hour = crossHour,
     .allDistricts = true,
     .pay =
         [](Request& request, Contender contender, int64_t place, int64_t) {
           const int64_t points = crossPointsOf(request.tables(), place);
           if (points == 0) return;
           post(request, PlayerId{contender.id}, placeAwardMail, {std::to_string(place)},
                {crossPoints(points)});
         },
     .competitors = {.count = 500, .lowest = 40, .highest = 166, .score = [](int level) {
                       return int64_t{20} + level / 2;
                     }}}};

// A player who uses a certain pack gives something to the whole district.
struct Gifts {
  static constexpr const char* section = "_welfare";
  std::vector<WelfareGift> gifts;  // newest last
  int64_t last = 0;
  void fields(auto& f) { f("gifts", gifts), f("last", last); }
};

std::vector<WelfareGift> waitingGifts(Request& request) {
  std::vector<WelfareGift> waiting = request.district().get<Gifts>().gifts;
  const int64_t claimed = request.player().get<CrossServer>().welfareClaimed;
  std::erase_if(waiting, [&](const WelfareGift& gift) {
    return gift.id <= claimed || gift.time + giftExpiresAfter < request.now();
  });
  return waiting;
}

const ActListener packs{[](Request& request, const Deed& deed) {
  if (deed.act != Act::UsedItem) return;
  if (!request.tables().of<CrossPack>().find(deed.what)) return;
  auto& gifts = request.district().edit<Gifts>();
  for (int64_t pack = 0; pack < deed.count; ++pack) {
    gifts.gifts.push_back({.id = ++gifts.last,
                           .giver = request.player(deed.player).get<Commander>().name,
                           .pack = deed.what,
                           .time = request.now()});
  }
  while (gifts.gifts.size() > mostGifts) gifts.gifts.erase(gifts.gifts.begin());
}};

Outcome open(Request& request) {
  if (const Outcome no = whyNotCross(request.tables(), request.player(), request.now())) return no;
  if (request.player().get<CrossServer>().offered.empty()) {
    auto offered = drawDuels(request, places);
    request.player().edit<CrossServer>().offered = std::move(offered);
  }
  request.answer("gifts", waitingGifts(request));
  return done;
}

Outcome compete(Request& request) {
  Player& player = request.player();
  const auto& state = player.get<CrossServer>();
  if (const Outcome no =
          whyNotUseAttempt(request.tables(), player, state.attempts, crossTerms, request.now())) {
    return no;
  }
  const auto chosen = request.arg<size_t>("opponent");
  if (chosen >= state.offered.size()) return notUnderstood;
  const DuelOpponent opponent = state.offered[chosen];
  if (fightDuel(request, opponent, BattleType::CrossServer, background)) {
    places.add(request, request.playerId(), opponent.points);
    request.grant({crossPoints(crossPointsForWin)});
  }
  auto next = drawDuels(request, places);
  auto& after = player.edit<CrossServer>();
  after.attempts.spend(crossTerms, request.now());
  after.offered = std::move(next);
  request.announce(Act::FoughtCrossServer);
  return done;
}

Outcome bet(Request& request) {
  Player& player = request.player();
  if (const Outcome no = whyNotBet(request.tables(), player, request.now())) return no;
  const auto place = request.arg<int64_t>("place");
  const auto name = request.arg<std::string>("name");
  if (place < 1 || place > crossBetPlaces) return notUnderstood;
  const auto rows = places.rows(request, place, 1);
  if (rows.empty() || rows.front().name != name) return notInRanking;
  const int64_t price = crossBetPrice * player.get<Commander>().level;
  if (const Outcome no = request.pay(AwardType::Silver, price)) return no;
  player.edit<CrossServer>().bet = {dayOf(request.now(), crossHour), name, place};
  return done;
}

Outcome claim(Request& request) {
  if (const Outcome no = whyNotCross(request.tables(), request.player(), request.now())) return no;
  const auto gifts = waitingGifts(request);
  if (gifts.empty()) return noWelfare;
  AwardList awards;
  for (const WelfareGift& gift : gifts) {
    add(awards, request.tables().of<CrossPack>().at(gift.pack).welfare);
  }
  auto& state = request.player().edit<CrossServer>();
  state.welfareClaimed = gifts.back().id;
  state.welfareWaiting = 0;
  request.grant(awards);
  return done;
}

// Settles a bet when its day is over, and updates the number of gifts to claim.
const Upkeep upkeep{[](Request& request) {
  Player& player = request.player();
  if (whyNotCross(request.tables(), player, request.now())) return;
  const auto waiting = static_cast<int>(waitingGifts(request).size());
  if (waiting != player.get<CrossServer>().welfareWaiting) {
    player.edit<CrossServer>().welfareWaiting = waiting;
  }
  const CrossBet bet = player.get<CrossServer>().bet;
  const int64_t today = dayOf(request.now(), crossHour);
  if (bet.day == 0 || bet.day >= today) return;
  player.edit<CrossServer>().bet = {};
  int64_t place = 0;  // stays 0 if that day's ranking isn't kept any more
  if (bet.day + 1 == today) {
    for (const RankRow& row : places.lastRows(request, 1, crossBetPlaces)) {
      if (row.name == bet.name) place = row.place;
    }
  }
  post(request, request.playerId(), betAwardMail, {bet.name},
       crossBetAward(request.tables(), bet, place));
}};

const Feature cross{{"cross.open", open},
                    {"cross.compete", compete},
                    {"cross.bet", bet},
                    {"cross.claim_welfare", claim},
                    {"cross.buy_attempt", buyAttempt<CrossServer, crossTerms>}};

}  // namespace
