#include "rules/contest/Olympics.h"

#include <algorithm>

#include "rules/Commander.h"
#include "rules/EventStock.h"
#include "rules/Unlocks.h"
#include "rules/data/Tables.h"

template struct SectionOf<Olympics>;

namespace {

struct OlympicGoods {
  static constexpr const char* table = "junaohui_shop";
  enum class Section { Treasury = 1, Supplies = 3 };

  int id = 0;
  Section section{};
  AwardList award;
  int64_t price = 0;
  int most = 0;       // for each player
  int64_t stock = 0;  // of a district in each games, and in the weeks between them

  static OlympicGoods read(const Record& record) {
    return {.id = record.id(),
            .section = record.integer<Section>("shop_type"),
            .award = record.awards("award"),
            .price = record.integer<int64_t>("number"),
            .most = record.integer("pay_limit"),
            .stock = record.integer<int64_t>("num")};
  }
};

constexpr int suppliesPerMonth = 1;  // of each, a month
constexpr int treasuryLevel = 100;   // of the commander: earlier it would outweigh all else

}  // namespace

const TimedEvent olympics{"olympics"}, olympicBreak{"olympic_break"};

const Shop olympicShop{
    {.name = "olympic_shop", .title = "角斗商店"}, [](const ShopVisit& visit) {
      std::vector<Offer> offers;
      for (const OlympicGoods& row : visit.tables.of<OlympicGoods>()) {
        const bool isTreasury = row.section == OlympicGoods::Section::Treasury;
        Offer offer{.id = row.id,
                    .award = row.award,
                    .price = {gladiatorCoins(row.price)},
                    .group = isTreasury ? 1 : 0,
                    .level = isTreasury ? treasuryLevel : 0,
                    .most = isTreasury ? row.most : suppliesPerMonth,
                    .renewal = isTreasury ? Renewal::Never : Renewal::Monthly};
        if (const auto run = olympicPeriod(visit.tables, visit.player, visit.now);
            run && isTreasury) {
          const int64_t sold = visit.player.get<EventStock>().in(*run, olympicStock(row.id));
          offer.stock = std::max<int64_t>(0, row.stock - sold);
        }
        offers.push_back(std::move(offer));
      }
      return offers;
    }};

std::string olympicStock(int offer) {
  return "olympic_shop_" + std::to_string(offer);
}

std::optional<Refusal> whyNotEnterGames(const Tables& tables, const Player& player, Time now) {
  if (player.get<Commander>().level < olympicLevel) return featureClosed;
  return olympics.run(tables, player, now) ? std::nullopt : std::optional(eventOver);
}

std::optional<Refusal> whyNotCompete(const Tables& tables, const Player& player, Time now) {
  const auto run = olympics.run(tables, player, now);
  const Attempts attempts = run ? stateOf<Olympics>(player, *run).attempts : Attempts{};
  return whyNotUseAttempt(tables, player, attempts, olympicTerms, now);
}
