/*
 * Builds the offers of the expedition shop from the rows of its table, priced in expedition coins.
 * The list is put together anew on each call from the tables of the visit, and a row's limit
 * decides how often its goods can be bought.
 */
#include "rules/modes/ExpeditionShop.h"

#include "rules/data/Tables.h"

namespace {

struct ExpeditionGoods {
  static constexpr const char* table = "expedition_shop";
  // The column purchase_type is read straight into this, so the order has to stay that of the
  // table: 0, 1, 2.
  enum class Limit { None, Monthly, Once };

  int id = 0;
  int sort = 0;
  std::string name;
  AwardList award;
  int64_t price = 0;
  Limit limit{};

  static constexpr auto order = &ExpeditionGoods::sort;

  static ExpeditionGoods read(const Record& record) {
    return {.id = record.id(),
            .sort = record.integer("sort"),
            .name = record.text("name"),
            .award = record.awards("award"),
            .price = record.integer<int64_t>("cost"),
            .limit = record.integer<Limit>("purchase_type")};
  }
};

}  // namespace

const Shop expeditionShop{
    {.name = "expedition_shop", .title = "远征商店"}, [](const ShopVisit& visit) {
      std::vector<Offer> offers;
      for (const ExpeditionGoods& row : visit.tables.of<ExpeditionGoods>()) {
        using Limit = ExpeditionGoods::Limit;
        // Monthly and Once both allow a single purchase and differ only in whether it renews.
        offers.push_back(
            {.id = row.id,
             .award = row.award,
             .price = {{row.price, AwardType::ExpeditionCoin, 0}},
             .name = row.name,
             .most = row.limit == Limit::None ? 0 : 1,
             .renewal = row.limit == Limit::Monthly ? Renewal::Monthly : Renewal::Never});
      }
      return offers;
    }};
