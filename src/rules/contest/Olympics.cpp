#include "rules/contest/Olympics.h"

#include "rules/Commander.h"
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
  int most = 0;

  static OlympicGoods read(const Record& record) {
    return {.id = record.id(),
            .section = record.integer<Section>("shop_type"),
            .award = record.awards("award"),
            .price = record.integer<int64_t>("number"),
            .most = record.integer("pay_limit")};
  }
};

constexpr int kSuppliesOnce = 1;     // of each, a month
constexpr int kTreasuryLevel = 100;  // of the commander: earlier it would outweigh all else

}  // namespace

const TimedEvent olympics{"olympics"}, olympicBreak{"olympic_break"};

const Shop olympicShop{
    {.name = "olympic_shop", .title = "角斗商店"}, [](const ShopVisit& visit) {
      std::vector<Offer> offers;
      for (const OlympicGoods& row : visit.tables.of<OlympicGoods>()) {
        const bool isTreasury = row.section == OlympicGoods::Section::Treasury;
        offers.push_back({.id = row.id,
                          .award = row.award,
                          .price = {gladiatorCoins(row.price)},
                          .group = isTreasury ? 1 : 0,
                          .level = isTreasury ? kTreasuryLevel : 0,
                          .most = isTreasury ? row.most : kSuppliesOnce,
                          .renewal = isTreasury ? Renewal::Never : Renewal::Monthly});
      }
      return offers;
    }};

std::optional<Refusal> whyNotEnterGames(const Tables& tables, const Player& player, Time now) {
  if (player.get<Commander>().level < olympicLevel) return featureClosed;
  return olympics.run(tables, player, now) ? std::nullopt : std::optional(eventOver);
}

std::optional<Refusal> whyNotCompete(const Tables& tables, const Player& player, Time now) {
  const auto run = olympics.run(tables, player, now);
  const Attempts attempts = run ? stateOf<Olympics>(player, *run).attempts : Attempts{};
  return whyNotUseAttempt(tables, player, attempts, olympicTerms, now);
}
