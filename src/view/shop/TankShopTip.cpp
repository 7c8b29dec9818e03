#include "view/shop/TankShopTip.h"

#include <algorithm>
#include <initializer_list>

#include "engine/Layout.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/Holdings.h"
#include "utils/AwardUtils.h"
#include "view/style/Type.h"

namespace {

constexpr float kGap = 4, kLine = 35;

// Sets the parts of a line end to end, since amounts and names differ in width.
float lineUp(Node& sentence, std::initializer_list<const char*> parts) {
  float x = 0;
  for (const char* name : parts) {
    Node& part = sentence.find(name);
    const float width = part.size().width * part.scale().x;
    part.setPosition({x + width * part.anchor().x, part.position().y});
    x += width + kGap;
  }
  return x - kGap;
}

}  // namespace

TankShopTip tankShopTip(const Offer& offer) {
  const std::string name = lookOf(offer.award.front()).name;
  const bool forReputation = offer.price.size() > 1;
  LayoutResult layout =
      createLayout(forReputation ? "view/shop/ReputationTankTip" : "view/shop/TankShopTip");
  Node& sentence = layout.root->find("node");
  sentence.find<Text>("name").setText(name);
  Size size;
  if (forReputation) {
    sentence.find<Text>("price_1").setText(std::to_string(offer.price[0].num));
    sentence.find<Text>("price_2").setText(std::to_string(offer.price[1].num));
    size = {std::max(lineUp(sentence, {"part1", "price_1", "icon_1", "price_2", "icon_2"}),
                     lineUp(sentence, {"part2", "name", "part3"})),
            2 * kLine};
    sentence.setPosition({-size.width / 2, 3});
  } else {
    sentence.find<Text>("price").setText(std::to_string(offer.price[0].num));
    sentence.find<Sprite>("icon").setPicture(coinPicture(offer.price[0].type));
    size = {lineUp(sentence, {"part1", "price", "icon", "part2", "name", "part3"}), kLine};
    sentence.setPosition({-size.width / 2, -kLine / 2});
  }
  auto content = std::make_unique<Node>("question");
  content->add(std::move(layout.root));
  if (countOf(user().player(), offer.award.front(), 0) > 0) {
    auto& warning = content->make<Text>(descriptionOf(offer.award.front()));
    warning.setStyle(type::text(ink::kRed));
    warning.setPosition({0, -size.height / 2 - kLine / 2});
    size.height += 2 * kLine;
  }
  return {std::move(content), size};
}
