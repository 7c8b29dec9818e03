#include "view/examine/ExamineSoul.h"

#include <algorithm>

#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "rules/SoulKind.h"
#include "rules/Unlocks.h"
#include "utils/AwardUtils.h"
#include "utils/ColorMapUtil.h"
#include "view/template/Parts.h"

ExamineSoul::ExamineSoul(const Profile& profile) : BaseItem("view/examine/ExamineSoul") {
  std::vector<const SoulKind*> souls;
  for (const auto& [id, count] : profile.souls) {
    const auto* soul = tables().of<SoulKind>().find(id);
    if (soul && count > 0) souls.push_back(soul);
  }
  std::ranges::stable_sort(souls, [](auto* a, auto* b) { return a->quality > b->quality; });
  const bool open =
      !souls.empty() || profile.player.level >= unlockOf(tables(), ModuleType::WarSoul)->level;

  Attributes all;
  for (size_t slot = 0; slot < 8; ++slot) {
    const std::string number = std::to_string(slot + 1);
    const SoulKind* soul = slot < souls.size() ? souls[slot] : nullptr;
    find("Close_" + number).setVisible(!open);
    find("Soul_" + number).setVisible(soul);
    find("Name_" + number).setVisible(soul);
    find("Level_" + number).setVisible(soul);
    if (!soul) continue;
    auto& picture = find<Sprite>("Soul_" + number);
    picture.setPicture(lookOf({1, AwardType::WarSoul, soul->id}).picture);
    auto& name = find<Text>("Name_" + number);
    name.setMaxWidth(125);
    name.setText(soul->name);
    name.setTextColor(colorOf(soul->quality));
    find<Text>("Level_" + number).setText("x" + std::to_string(profile.souls.at(soul->id)));
    all[soul->type] += soul->amount;
  }

  Node& summary = find("frame2");
  float y = 312;
  const auto write = [&](const std::string& words, Color color) {
    auto& text = summary.make<Text>();
    text.setStyle({.size = 22, .color = color, .outline = TextOutline{{0, 0, 0}, 1}});
    text.setMaxWidth(240);
    text.setText(words);
    text.setAnchor({0, 0.5f});
    text.setPosition({24, y});
    y -= 34;
  };
  write("军魂之力", ink::kGold);
  for (int type = 1; type < 17; ++type) {
    if (const int64_t amount = all[AttributeType{type}]) {
      write(gainText(AttributeType{type}, amount), ink::kWhite);
    }
  }
  if (souls.empty()) write(open ? "尚未获得军魂" : "军魂尚未开启", ink::kQuiet);
}
