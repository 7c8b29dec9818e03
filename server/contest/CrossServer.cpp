#include "rules/contest/CrossServer.h"

#include <algorithm>

#include "rules/Items.h"
#include "server/Attempts.h"
#include "server/Mail.h"
#include "server/contest/Duel.h"

namespace {

constexpr int placeAwardMail = 6045, betAwardMail = 6047;
constexpr int crossBackground = 2;
constexpr int64_t daysOfResults = 30;
constexpr size_t giftsListed = 100;

const Ranking places{{.name = "cross_server",
                      .closing = Closing::Daily,
                      .hour = crossHour,
                      .allDistricts = true,
                      .pay =
                          [](Request& request, Contender contender, int64_t place, int64_t) {
                            const AwardList award = crossAwardOf(request.tables(), place);
                            if (award.empty()) return;
                            post(request, PlayerId{contender.id}, placeAwardMail,
                                 {std::to_string(place)}, award);
                          },
                      .competitors = {.count = 500,
                                      .lowest = 40,
                                      .highest = 166,
                                      .score = [](int level) { return int64_t{25} + level / 2; },
                                      .step = easyPoints}}};

// Who held the first places on each day, by which bets are settled when their owners return.
struct Results {
  static constexpr const char* section = "_crossResults";
  std::map<int64_t, std::vector<int64_t>> best;  // contenders in the order of their places, by day
  void fields(auto& f) { f("best", best); }
};

const DailyJob results{"cross_server.results", crossHour, [](Request& request, Portion&) {
                         const int64_t day = dayOf(request.now(), crossHour) - 1;
                         std::vector<int64_t> best;
                         for (const RankRow& row :
                              places.rows(request, startOfDay(day, crossHour), 1, crossBetPlaces)) {
                           best.push_back(row.contender);
                         }
                         auto& all = request.district().edit<Results>().best;
                         all[day] = std::move(best);
                         all.erase(all.begin(), all.upper_bound(day - daysOfResults));
                         all.erase(all.upper_bound(day), all.end());  // by a clock that was wrong
                       }};

// A player who uses a certain pack gives something to the whole district. The latest gifts are
// listed with their givers; older ones are only counted, so that none is lost.
struct Gifts {
  static constexpr const char* section = "_welfare";
  std::vector<WelfareGift> gifts;  // newest last
  int64_t last = 0;
  std::map<int64_t, std::map<int, int64_t>> days;  // gifts of each pack, by day
  void fields(auto& f) { f("gifts", gifts), f("last", last), f("days", days); }
};

std::vector<WelfareGift> waitingGifts(Request& request) {
  const auto& given = request.district().get<Gifts>();
  const auto& own = request.player().get<CrossServer>();
  const int64_t today = dayOf(request.now()), oldest = today - welfareDays + 1;
  std::map<int, int64_t> waiting;
  const int64_t claimed = std::min<int64_t>(own.welfareDay, today);
  const auto end = given.days.upper_bound(today);  // the clock may have been ahead
  for (auto day = given.days.lower_bound(std::max(oldest, claimed)); day != end; ++day) {
    for (const auto& [pack, count] : day->second) waiting[pack] += count;
    if (day->first != own.welfareDay) continue;
    for (const auto& [pack, count] : own.welfareTaken) waiting[pack] -= count;
  }
  std::vector<WelfareGift> gifts;
  for (const WelfareGift& gift : given.gifts) {
    if (gift.id <= own.welfareClaimed || dayOf(gift.time) < oldest) continue;
    gifts.push_back(gift);
    waiting[gift.pack] -= gift.count;
  }
  for (const auto& [pack, count] : waiting) {
    if (count > 0)
      gifts.push_back({.pack = pack, .time = given.gifts.front().time, .count = count});
  }
  const auto& packs = request.tables().of<CrossPack>();  // which may be fewer by now
  std::erase_if(gifts, [&](const WelfareGift& gift) { return !packs.find(gift.pack); });
  return gifts;
}

const ActListener packs{[](Request& request, const Deed& deed) {
  if (deed.act != Act::UsedItem) return;
  if (!request.tables().of<CrossPack>().find(deed.what)) return;
  auto& given = request.district().edit<Gifts>();
  given.gifts.push_back({.id = ++given.last,
                         .giver = request.player(deed.player).get<Commander>().name,
                         .pack = deed.what,
                         .time = request.now(),
                         .count = deed.count});
  if (given.gifts.size() > giftsListed) given.gifts.erase(given.gifts.begin());
  const int64_t today = dayOf(request.now());
  given.days[today][deed.what] += deed.count;
  given.days.erase(given.days.begin(), given.days.upper_bound(today - welfareDays));
}};

Outcome openCross(Request& request) {
  if (const Outcome no = whyNotCross(request.tables(), request.player(), request.now())) return no;
  auto offered = keepDuels(request, places, request.player().get<CrossServer>().offered);
  request.player().edit<CrossServer>().offered = std::move(offered);
  request.answer("gifts", waitingGifts(request));
  return done;
}

Outcome competeAcross(Request& request) {
  Player& player = request.player();
  const auto& state = player.get<CrossServer>();
  if (const Outcome no =
          whyNotUseAttempt(request.tables(), player, state.attempts, crossTerms, request.now())) {
    return no;
  }
  const auto chosen = request.arg<size_t>("opponent");
  if (chosen >= state.offered.size()) return notUnderstood;
  const DuelOpponent opponent = state.offered[chosen];
  if (!isAsDrawn(request, opponent)) return opponentChanged;
  const bool won = fightDuel(request, opponent, BattleType::CrossServer, crossBackground);
  places.add(request, request.playerId(), won ? opponent.points : 0);
  if (won) request.grant({crossPoints(crossPointsForWin)});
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
  const auto contender = request.arg<int64_t>("contender");
  if (player.get<CrossServer>().bet.day != 0) return betPlaced;  // yesterday's isn't settled yet
  const auto rows = places.rows(request, 1, crossBetPlaces);
  const auto backed = std::ranges::find(rows, contender, &RankRow::contender);
  if (backed == rows.end()) return notInRanking;
  const int64_t price = crossBetPrice * player.get<Commander>().level;
  if (const Outcome no = request.pay(AwardType::Silver, price)) return no;
  player.edit<CrossServer>().bet = {.day = dayOf(request.now(), crossHour),
                                    .name = backed->name,
                                    .place = backed->place,
                                    .contender = contender};
  return done;
}

Outcome claim(Request& request) {
  if (const Outcome no = whyNotCross(request.tables(), request.player(), request.now())) return no;
  const auto gifts = waitingGifts(request);
  if (gifts.empty()) return noWelfare;
  AwardList awards;
  for (const WelfareGift& gift : gifts) add(awards, welfareOf(request.tables(), gift));
  const auto& given = request.district().get<Gifts>();
  auto& state = request.player().edit<CrossServer>();
  state.welfareClaimed = given.last;
  state.welfareWaiting = 0;
  state.welfareDay = dayOf(request.now());
  const auto today = given.days.find(state.welfareDay);
  state.welfareTaken = today == given.days.end() ? std::map<int, int64_t>{} : today->second;
  request.grant(awards);
  return done;
}

// What the amount of a bet's award follows from.
std::string outcomeOf(const CrossBet& bet, int64_t place) {
  const std::string last = "第" + std::to_string(place) + "名";
  if (place == 0) return "（未进入前" + std::to_string(crossBetPlaces) + "名）";
  if (place < bet.place) {
    return "（从第" + std::to_string(bet.place) + "名升至" + last + "，奖励翻倍）";
  }
  return "（最终" + last + (place == 1 ? "，奖励翻倍）" : "）");
}

// Settles a bet when its day is over, and updates the number of gifts to claim.
const Upkeep upkeep{[](Request& request) {
  Player& player = request.player();
  if (whyNotCross(request.tables(), player, request.now())) return;
  int waiting = 0;
  for (const WelfareGift& gift : waitingGifts(request)) waiting += static_cast<int>(gift.count);
  if (waiting != player.get<CrossServer>().welfareWaiting) {
    player.edit<CrossServer>().welfareWaiting = waiting;
  }
  const CrossBet bet = player.get<CrossServer>().bet;
  if (bet.day == 0 || isToday(bet.day, request.now())) return;
  const auto& results = request.district().get<Results>().best;
  const auto day = results.lower_bound(bet.day);
  if (day == results.end()) return;  // not known yet
  player.edit<CrossServer>().bet = {};
  int64_t place = 0;
  std::string outcome;  // nobody knows any more how a day long ago has ended
  if (day->first == bet.day) {
    const auto backed = std::ranges::find(day->second, bet.contender);
    if (backed != day->second.end()) place = 1 + (backed - day->second.begin());
    outcome = outcomeOf(bet, place);
  }
  post(request, request.playerId(), betAwardMail, {bet.name, outcome},
       crossBetAward(request.tables(), bet, place));
}};

const Feature cross{{"cross.open", openCross},
                    {"cross.compete", competeAcross},
                    {"cross.bet", bet},
                    {"cross.claim_welfare", claim},
                    {"cross.buy_attempt", buyAttempt<CrossServer, crossTerms>}};

}  // namespace
