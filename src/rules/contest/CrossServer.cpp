/*
 * Computes what cross-server play pays and costs: points for a place, welfare from opened packs
 * and silver for bets. The awards are looked up in tables and returned as lists, and nothing here
 * changes the player. The checks build on each other: a bet is refused for whatever closes the
 * whole feature before its own conditions are looked at.
 */
#include "rules/contest/CrossServer.h"

#include <algorithm>

#include "rules/Commander.h"
#include "rules/Unlocks.h"
#include "rules/data/Tables.h"

template struct SectionOf<CrossServer>;

namespace {

// The id of a row is the place it pays for.
struct PlacePoints {
  static constexpr const char* table = "inter_reward";
  int64_t id = 0;
  int64_t points = 0;
  static PlacePoints read(const Record& record) {
    return {record.id<int64_t>(), record.integer<int64_t>("reward")};
  }
};

// Row 0 is for candidates who end outside the places that can be backed; the others count upwards
// to the first place.
struct BetReward {
  static constexpr const char* table = "inter_bet_reward";
  int64_t id = 0;
  int64_t usual = 0, good = 0;  // silver for each level of the commander
  static BetReward read(const Record& record) {
    return {record.id<int64_t>(), record.integer<int64_t>("reward"),
            record.integer<int64_t>("goodreward")};
  }
};

}  // namespace

CrossPack CrossPack::read(const Record& record) {
  return {.id = record.id(),
          .sort = record.integer("sortid"),
          .title = record.text("title"),
          .effect = record.text("desc"),
          .level = record.integer("level"),
          .price = record.integer<int64_t>("score"),
          .award = record.awards("award"),
          .welfare = record.awards("publicwelfare")};
}

const Shop crossShop{{.name = "cross_shop", .title = "跨服商店"}, [](const ShopVisit& visit) {
                       std::vector<Offer> offers;
                       for (const CrossPack& pack : visit.tables.of<CrossPack>()) {
                         offers.push_back({.id = pack.id,
                                           .award = pack.award,
                                           .price = {crossPoints(pack.price)},
                                           .name = pack.title,
                                           .effect = pack.effect,
                                           .level = pack.level});
                       }
                       return offers;
                     }};

AwardList crossAwardOf(const Tables& tables, int64_t place) {
  const auto& places = tables.of<PlacePoints>();
  // Clamps to the id of the last row, which relies on the rows being in ascending order and on the
  // table not being empty.
  const int64_t points = places.at(std::min(place, places.rows().back().id)).points;
  // A place worth 0 points gives an empty list, not an entry of 0.
  return points > 0 ? AwardList{crossPoints(points)} : AwardList{};
}

AwardList welfareOf(const Tables& tables, const WelfareGift& gift) {
  AwardList awards = tables.of<CrossPack>().at(gift.pack).welfare;
  // Changes a copy, so the pack's row stays as it is: an entry of 3 in a gift with count 4 becomes
  // 12.
  for (AwardEntry& award : awards) award.num *= gift.count;
  return awards;
}

// The better the place, the higher the row; twice as much if the candidate has risen since, or
// leads.
AwardList crossBetAward(const Tables& tables, const CrossBet& bet, int64_t place) {
  const bool seen = place > 0 && place <= crossBetPlaces;
  // Place 1 takes row 50, place 50 takes row 1, and any place that isn't seen takes row 0.
  const auto& row = tables.of<BetReward>().at(seen ? crossBetPlaces + 1 - place : 0);
  // A candidate backed on place 10 pays the good reward on 7 and the usual one on 10. The first
  // place needs its own case, since nobody can rise above it.
  const bool good = seen && (place < bet.place || place == 1);
  return {{good ? row.good : row.usual, AwardType::Silver, 1}};
}

std::optional<Refusal> whyNotCross(const Tables& tables, const Player& player, Time) {
  return whyClosed(tables, "interservice", player);
}

std::optional<Refusal> whyNotBet(const Tables& tables, const Player& player, Time now) {
  if (const auto no = whyNotCross(tables, player, now)) return no;
  // One bet a day, and the day turns at `crossHour`, not at midnight.
  if (isToday(player.get<CrossServer>().bet.day, now)) return betPlaced;
  // Comes last, so a missing sum is reported only to those who could bet otherwise. At level 30
  // the price is 200 * 30 = 6000 silver.
  return whyNotPay(player, AwardType::Silver, crossBetPrice * player.get<Commander>().level, now);
}
