#pragma once

#include "rules/Ranking.h"
#include "view/BaseItem.h"

// Who has taken how many supplies today, and what the place adds to them.
class SupplyRankCell : public BaseItem {
 public:
  static constexpr Size size{486, 56};

  explicit SupplyRankCell(const RankRow& row);
};
