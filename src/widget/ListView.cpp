#include "widget/ListView.h"

#include <algorithm>

#include "engine/Ticker.h"
#include "engine/Touch.h"

ListView::ListView(ScrollView& scroll, Cell cell, Make make)
    : scroll_(scroll),
      cell_(cell),
      make_(std::move(make)),
      scrolled_(scroll.onScroll([this] { build(); })) {}

namespace {

constexpr float kEntering = 0.36f, kFading = 0.12f, kApart = 0.04f;  // seconds
constexpr float kFolding = 0.2f;

ScrollView& makeScroll(Node& parent, Rect place) {
  auto& scroll = parent.make<ScrollView>();
  scroll.setName("list");
  scroll.setPosition({place.x, place.y});
  scroll.setSize({place.width, place.height});
  scroll.setBounce(true);
  return scroll;
}

}  // namespace

ListView::ListView(Node& parent, Rect place, Cell cell, Make make)
    : ListView(makeScroll(parent, place), cell, std::move(make)) {}

// Cells go from the top left corner: in lines if the view scrolls down, else in columns.
Rect ListView::placeOf(int row) const {
  const Size view = scroll_.size(), cell = cell_.size;
  const bool across = scroll_.direction() == ScrollView::Direction::Horizontal;
  const float free = across ? view.height : view.width, need = across ? cell.height : cell.width;
  const int inLine = std::max(1, int(free / need));
  // What is left over lies at both ends of a line.
  const float margin = std::max(0.f, free - float(inLine) * need) / 2;
  const float along = float(row / inLine), aside = margin + float(row % inLine) * need;
  const float left = across ? along * cell.width : aside;
  const float down = across ? aside : along * cell.height;
  return {left, down, cell.width, cell.height};
}

bool ListView::waits(std::function<void()> then) {
  if (!touches().holds(scroll_.content())) return false;
  pressed_ = touches().released.listen([this, then = std::move(then)] {
    const Subscription done = std::exchange(pressed_, {});  // holds what runs
    then();
  });
  return true;
}

void ListView::show(int count) {
  count_ = count;  // at once: who refreshes the list while it waits must not bring back old rows
  if (waits([this] { refresh(); })) return;
  pressed_ = {};
  for (const auto& [row, node] : built_) node->remove();
  built_.clear();
  folding_ = {};
  ahead_ = 0;
  Size inner{0, 0};
  if (count > 0) {
    const Rect last = placeOf(count - 1);
    inner = {last.x + last.width, last.y + last.height};
  }
  scroll_.setInnerSize(inner);
  build();
  if (count > 0 && !entering_) {
    entering_ = ticker().animate(kEntering, [this](float t) {
      entered_ = t * kEntering;
      enter();
    });
  }
}

void ListView::enter() {
  float late = 0;
  for (const auto& [row, node] : built_) {
    const float there = entered_ < kEntering ? (entered_ - late) / kFading : 1;
    node->setOpacity(uint8_t(255 * std::clamp(there, 0.f, 1.f)));
    late = std::min(late + kApart, kEntering - kFading);
  }
}

void ListView::build() {
  if (pressed_) return;  // the rows in sight are of what was shown before
  const Vec2 offset = scroll_.offset();
  const Size view = scroll_.size(), inner = scroll_.innerSize();
  const auto inSight = [&](const Rect& place) {
    return place.x < offset.x + view.width && place.x + place.width > offset.x &&
           place.y < offset.y + view.height + ahead_ && place.y + place.height > offset.y - ahead_;
  };
  std::erase_if(built_, [&](const auto& entry) {
    if (inSight(placeOf(entry.first))) return false;
    entry.second->remove();
    return true;
  });
  for (int row = 0; row < count_; ++row) {
    const Rect place = placeOf(row);
    if (built_.contains(row) || !inSight(place)) continue;
    Node& node = scroll_.content().add(make_(row));
    node.setName("row" + std::to_string(row + 1));
    node.setPosition(Vec2{place.x, inner.height - place.y - place.height} + cell_.origin);
    built_.emplace(row, &node);
  }
  if (entered_ < kEntering) enter();
}

void ListView::refresh(int row) {
  if (pressed_ || waits([this] { refresh(); })) return;
  const auto built = built_.find(row);
  if (built == built_.end()) return;
  built->second->remove();
  built_.erase(built);
  build();
}

void ListView::fold(int row, float delay, std::function<void()> then) {
  ahead_ = cell_.size.height;  // what moves into sight
  build();
  folding_ = ticker().animate(
      delay + kFolding,
      [this, row, delay](float t) {
        arrange(row, easeInOut(std::max(0.f, (t * (delay + kFolding) - delay) / kFolding)));
      },
      std::move(then));
}

// At the end of a list that has been scrolled down, the rows above come down instead.
void ListView::arrange(int folding, float folded) {
  const float inner = scroll_.innerSize().height, view = scroll_.size().height;
  const float height = cell_.size.height;
  const float down =
      std::clamp(scroll_.offset().y + view - std::max(view, inner - height), 0.f, height);
  for (const auto& [row, node] : built_) {
    const Rect place = placeOf(row);
    const float up = row > folding ? height - down : -down;
    node->setPosition(Vec2{place.x, inner - place.y - place.height + up * folded} + cell_.origin);
    if (row != folding) continue;
    node->setScale({1, 1 - folded});
    node->setOpacity(uint8_t(255 * (1 - folded)));
    node->setPosition(node->position() + Vec2{0, height * folded});
  }
}

void ListView::scrollTo(int row) {
  const Rect place = placeOf(row);
  scroll_.show(
      {place.x, scroll_.innerSize().height - place.y - place.height, place.width, place.height});
}
