#pragma once

#include "rules/Ranking.h"
#include "view/BaseItem.h"

// A place in the day's ranking: the player, the supplies taken, and the bonus for the place.
class SupplyRankCell : public BaseItem {
 public:
  static constexpr Size size{486, 56};

  explicit SupplyRankCell(const RankRow& row);
};
