#include "view/common/flyToCounter.h"

#include <algorithm>

#include "engine/Sprite.h"
#include "engine/Ticker.h"
#include "utils/AwardUtils.h"
#include "widget/ViewStack.h"

namespace {

constexpr float kFlight = 0.4f;  // seconds
constexpr float kIcon = 56;

// What isn't counted flies to the entry behind which it lies.
std::string_view counterOf(AwardType type) {
  switch (type) {
    case AwardType::Diamond:
      return "diamondTxt";
    case AwardType::Silver:
      return "silverTxt";
    case AwardType::Energy:
      return "energyTxt";
    case AwardType::Tank:
      return "garageBtn";
    case AwardType::Equip:
    case AwardType::EquipFragment:
      return "equipBtn";
    case AwardType::Crew:
      return "passengerBtn";
    default:
      return "storageBtn";
  }
}

Vec2 middleOf(const Node& node) {
  const Rect place = node.bounds();
  return {place.x + place.width / 2, place.y + place.height / 2};
}

}  // namespace

void flyToCounter(const Node& from, std::string_view picture, std::string_view counter) {
  Node* goal = views().first() ? views().first()->lookFor(counter) : nullptr;
  if (!goal || !goal->shown()) return;
  const Transform toLayer = views().notices().toScreen().inverse();
  const Vec2 start = toLayer(middleOf(from)), end = toLayer(middleOf(*goal));
  auto& icon = views().notices().make<Sprite>(picture);
  const float size = kIcon / std::max({icon.size().width, icon.size().height, 1.f});
  icon.keep(ticker().animate(
      kFlight,
      [&icon, start, end, size](float t) {
        const float way = easeInOut(t), swell = 4 * t * (1 - t);
        icon.setPosition(start + (end - start) * way);
        icon.setScale(size * (1 + 0.5f * swell - 0.4f * t));
      },
      [&icon] { icon.remove(); }));
}

void flyToCounter(const Node& from, const AwardEntry& award) {
  flyToCounter(from, lookOf(award).picture, counterOf(award.type));
}
