#include "view/equip/SuitCell.h"

#include <algorithm>

#include "engine/Layout.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "utils/AwardUtils.h"

namespace {

constexpr uint8_t kPale = 120;
constexpr float kRow = 29;
// The places of the bonuses, by level. The last two stand in the row that only some suits need.
const std::vector<std::string> kPlaces[] = {
    {"reward_1_1", "reward_1_2"},
    {"reward_2_1", "reward_2_2"},
    {"reward_3_1", "reward_3_2", "reward_3_3", "reward_3_4", "reward_3_6", "reward_3_7"},
};

}  // namespace

SuitCell::SuitCell(const EquipSuit& suit, const Outfit& worn) : BaseItem("view/equip/SuitCell") {
  find<Sprite>("suitTitle").setPicture(suitTitle(suit.id));
  const auto& pieces = user().get<Armoury>().pieces;
  size_t count = 0;
  for (size_t i = 0; i < suit.pieces.size(); ++i) {
    const bool has = std::any_of(worn.begin(), worn.end(), [&](PieceId id) {
      return id != PieceId{} && pieces.at(id).kind == suit.pieces[i];
    });
    count += has;
    const AwardLook look = lookOf({1, AwardType::Equip, int(suit.pieces[i])});
    const std::string number = std::to_string(i + 1);
    auto& frame = find<Sprite>("suit_bg_" + number);
    frame.setPicture(look.frame);
    frame.setOpacity(has ? 255 : kPale);
    find<Sprite>("suit_" + number).setPicture(look.picture);
  }

  if (suit.bonuses.back().size() > 4) {
    Node& row = add(createLayout("view/equip/SuitCell2").root);
    row.setPosition({0, -kRow});
    below_ = kRow;
  }
  for (size_t level = 0; level < suit.bonuses.size(); ++level) {
    const uint8_t opacity = count >= level + 2 ? 255 : kPale;
    find("reward_" + std::to_string(level + 1)).setOpacity(opacity);
    for (size_t i = 0; i < suit.bonuses[level].size(); ++i) {
      const auto& [type, amount] = suit.bonuses[level][i];
      auto& text = find<Text>(kPlaces[level][i]);
      text.setMaxWidth(132);
      text.setText(gainText(type, amount));
      text.setOpacity(opacity);
    }
  }
}
