#include "view/common/AwardRow.h"

#include <algorithm>

#include "view/common/AwardItem.h"

void addAwardRow(Node& parent, Vec2 middle, const AwardList& awards) {
  constexpr float step = 158;
  const float first = middle.x - step * float(awards.size() - 1) / 2;
  for (size_t i = 0; i < awards.size(); ++i) {
    parent.make<AwardItem>(awards[i], true).setPosition({first + step * float(i), middle.y});
  }
}

void showAwardRow(Node& place, const AwardList& awards, size_t fit) {
  constexpr float gap = 9, half = AwardItem::height / 2;
  place.removeChildren();
  Node& row = place.make<Node>("awardRow");
  float x = -half;
  for (const AwardEntry& award : awards) {
    auto& item = row.make<AwardItem>(award);
    item.setPosition({x + item.size().width / 2, 0});
    x += item.size().width + gap;
  }
  const float width = x - gap + half, room = float(fit) * (AwardItem::height + gap) - gap;
  const float scale = std::min(1.f, room / std::max(1.f, width));
  row.setScale(scale);
  for (const auto& item : row.children()) {
    static_cast<AwardItem&>(*item).keepCountLarge(scale * place.scale().x);
  }
  row.setPosition({half * (scale - 1), 0});  // its left edge stays
}
