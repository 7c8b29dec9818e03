#include "view/campaign/AwardRow.h"

#include "view/common/AwardItem.h"

void addAwardRow(Node& parent, Vec2 middle, const AwardList& awards) {
  constexpr float step = 158;
  const float first = middle.x - step * float(awards.size() - 1) / 2;
  for (size_t i = 0; i < awards.size(); ++i) {
    parent.make<AwardItem>(awards[i], true).setPosition({first + step * float(i), middle.y});
  }
}
