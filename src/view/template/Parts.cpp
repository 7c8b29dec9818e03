#include "view/template/Parts.h"

#include <algorithm>

#include "engine/Pictures.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/garage/Odds.h"
#include "utils/AwardUtils.h"
#include "utils/NumberText.h"
#include "view/BaseItem.h"
#include "view/style/Type.h"

namespace {

constexpr float kRow = 36;
constexpr float kLeastLabel = 60, kSpace = 8;  // widths

class FactRow : public BaseItem {
 public:
  FactRow(const Fact& fact, float width) : BaseItem("view/template/FactRow") {
    auto& label = find<Text>("label");
    auto& value = find<Text>("value");
    label.setText(fact.label);
    value.setText(fact.value);
    value.setTextColor(fact.color);
    value.setPosition({width, value.position().y});
    value.setMaxWidth(width - std::min(kLeastLabel, label.size().width) - kSpace);
    label.setMaxWidth(width - value.size().width - kSpace);
  }
};

}  // namespace

Color colorOfOdds(double odds) {
  if (odds < 25) return ink::kRed;
  return odds >= goodOdds ? ink::kGreen : ink::kGold;
}

Color colorOfOdds(const Formation& own, const Formation& opponent) {
  return colorOfOdds(oddsOf(tables(), own, opponent));
}

void showFacts(ScrollView& list, const std::vector<Fact>& facts) {
  list.content().removeChildren();
  list.setInnerSize({list.size().width, kRow * float(facts.size())});
  float y = list.innerSize().height;
  for (const Fact& fact : facts) {
    list.content().make<FactRow>(fact, list.size().width).setPosition({0, y -= kRow});
  }
}

void showPrice(Node& middle, const AwardList& price) {
  constexpr float kCoin = 36, kGap = 5, kBetween = 14, kWidest = 176;
  middle.removeChildren();
  Node& row = middle.make<Node>("parts");
  float x = 0;
  for (const AwardEntry& part : price) {
    auto& coin = row.make<ImageView>();
    coin.setName("coin");
    coin.setSize({kCoin, kCoin});
    fitPicture(coin, isResource(part.type) ? coinPicture(part.type) : lookOf(part).picture);
    coin.setPosition({x + kCoin / 2, 0});
    auto& amount = row.make<Text>();
    amount.setName("amount");
    amount.setStyle(type::name());
    amount.setText(shortNumber(part.num));
    amount.setAnchor({0, 0.5f});
    amount.setPosition({x + kCoin + kGap, 0});
    x += kCoin + kGap + amount.size().width + kBetween;
  }
  const float width = std::max(1.f, x - kBetween), scale = std::min(1.f, kWidest / width);
  row.setScale(scale);
  row.setPosition({-width * scale / 2, 0});
}

void fitPicture(ImageView& image, std::string_view picture) {
  const Size box = image.size();
  image.setPicture(picture);
  if (!image.picture()) return;
  const Size own = image.picture()->size;
  const float scale = std::min(box.width / own.width, box.height / own.height);
  image.setSize({own.width * scale, own.height * scale});
}

void fillPicture(Sprite& sprite, std::string_view picture) {
  sprite.setPicture(picture);
  const Size window = sprite.parent()->size(), own = sprite.size();
  const Vec2 middle = sprite.position();
  // Its middle may lie off the window's.
  const float width = 2 * std::max(middle.x, window.width - middle.x);
  const float height = window.height;
  sprite.setScale(std::max(width / own.width, height / own.height));
}
