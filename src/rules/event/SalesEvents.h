#pragma once

#include <string>

#include "rules/Offer.h"
#include "rules/TimedEvent.h"
#include "rules/data/Tables.h"

// A tank on limited sale: `total` for the district, `most` for each player.
struct LimitSaleOffer {
  static constexpr const char* table = "limit_time_sale";
  int id = 0;
  AwardType currency{};
  int64_t price = 0, oldPrice = 0;
  int most = 0;
  int64_t total = 0;
  AwardList award;

  // The offer's key in EventStock.
  std::string stock() const { return "limit_time_sale." + std::to_string(id); }
  static LimitSaleOffer read(const Record& r) {
    return {.id = r.id(),
            .currency = r.integer<AwardType>("type"),
            .price = r.integer<int64_t>("price"),
            .oldPrice = r.integer<int64_t>("old_price"),
            .most = r.integer("every_num"),
            .total = r.integer<int64_t>("total_num"),
            .award = r.awards("award")};
  }
};

extern const TimedEvent limitSale;
