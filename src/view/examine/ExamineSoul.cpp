#include "view/examine/ExamineSoul.h"

#include <algorithm>
#include <array>

#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/TankModel.h"
#include "rules/garage/WarSoul.h"
#include "utils/AwardUtils.h"
#include "utils/ColorMapUtil.h"
#include "view/style/Type.h"
#include "view/template/Parts.h"

ExamineSoul::ExamineSoul(const Profile& profile) : BaseItem("view/examine/ExamineSoul") {
  std::array<const SoulKind*, 8> souls{};
  for (const auto& [id, level] : profile.souls) {
    const auto* soul = tables().of<SoulKind>().find(id);
    if (soul && slotOf(*soul) < souls.size()) souls[slotOf(*soul)] = soul;
  }
  Attributes all;
  for (size_t slot = 0; slot < souls.size(); ++slot) {
    const std::string number = std::to_string(slot + 1);
    const SoulKind* soul = souls[slot];
    find("Close_" + number).setVisible(!soul && profile.player.level < openLevelOfSlot(slot));
    find("Soul_" + number).setVisible(soul);
    find("Name_" + number).setVisible(soul);
    find("Level_" + number).setVisible(soul);
    if (!soul) continue;
    const int64_t level = profile.souls.at(soul->id);
    find<Sprite>("Soul_" + number).setPicture(soulPicture(soul->id));
    find("Soul_" + number).setScale(0.6f);  // above its name
    find("Soul_" + number).setPosition({54.5, 73});
    auto& name = find<Text>("Name_" + number);
    name.setMaxWidth(125);
    name.setText(soul->name);
    name.setTextColor(colorOf(soul->quality));
    find<Text>("Level_" + number).setText("Lv." + std::to_string(level));
    all += attributesOf(*soul, int(level));
  }

  Node& summary = find("frame2");
  float y = 312;
  const auto write = [&](const std::string& words, Color color) {
    auto& text = summary.make<Text>();
    text.setStyle(type::text(color));
    text.setMaxWidth(240);
    text.setText(words);
    text.setAnchor({0, 0.5f});
    text.setPosition({24, y});
    y -= 34;
  };
  // They are those of the strongest tank.
  const auto strongest = std::ranges::max_element(profile.tanks, {}, &Profile::Tank::power);
  write(strongest == profile.tanks.end()
            ? "军魂之力"
            : tables().of<TankModel>().at(strongest->tank).name + "的军魂",
        ink::kGold);
  for (int type = 1; type < 17; ++type) {
    if (const int64_t amount = all[AttributeType{type}]) {
      write(gainText(AttributeType{type}, amount), ink::kWhite);
    }
  }
  if (profile.souls.empty()) write("尚未装备军魂", ink::kQuiet);
}
