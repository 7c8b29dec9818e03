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

namespace {

struct AwardRow : Node {
  explicit AwardRow(AwardList awards) : Node("awardRow"), awards(std::move(awards)) {}
  const AwardList awards;
};

}  // namespace

void showAwardRow(Node& place, const AwardList& awards, size_t fit) {
  constexpr float gap = 9, half = AwardItem::height / 2;
  for (const auto& child : place.children()) {
    const auto* before = dynamic_cast<AwardRow*>(child.get());
    if (before && before->awards == awards) return;  // a finger may press one of them
  }
  place.removeChildren();
  Node& row = place.make<AwardRow>(awards);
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
