#include "view/examine/ExamineTech.h"

#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "model/TechnologyModel.h"
#include "view/style/Type.h"
#include "view/template/Parts.h"

namespace {

constexpr const char* kTitles[] = {"Resources/technology/science_font_0020.png",
                                   "Resources/technology/science_font_0021.png",
                                   "Resources/examine/tech_3.png", "Resources/examine/tech_4.png"};

void write(Node& cell, const std::string& words, Color color, Vec2 place) {
  auto& text = cell.make<Text>();
  text.setStyle(type::text(color));
  text.setMaxWidth(185);
  text.setText(words);
  text.setAnchor({0, 0.5f});
  text.setPosition(place);
}

}  // namespace

ExamineTech::ExamineTech(const Profile& profile) : BaseItem("view/examine/ExamineTech") {
  for (int number = 1; number <= templates; ++number) {
    Node& cell = find("cell_" + std::to_string(number));
    static_cast<Sprite&>(*cell.children().front()).setPicture(kTitles[number - 1]);
    if (number > technologyGroups) {
      const auto kind = size_t(number - technologyGroups - 1);
      const int level = kind < profile.armaments.size() ? profile.armaments[kind] : 0;
      if (level > 0) write(cell, "武装等级 " + std::to_string(level), ink::kWhite, {24, 66});
      continue;
    }
    int active = 0, levels = 0;
    Attributes gain;
    const auto all = technologiesOf(number);
    for (const Technology* technology : all) {
      const auto state = profile.technologies.find(technology->id);
      if (state == profile.technologies.end() || state->second.level == 0) continue;
      ++active;
      levels += state->second.level;
      gain[technology->attribute] += technology->amountAt(state->second.level);
    }
    if (active == 0) continue;
    write(cell, "已激活 " + std::to_string(active) + "/" + std::to_string(all.size()), ink::kGreen,
          {190, 122});
    write(cell, "总等级 " + std::to_string(levels), ink::kWhite, {300, 122});
    int line = 0;
    for (int type = 1; type < 17; ++type) {
      const int64_t amount = gain[AttributeType{type}];
      if (!amount) continue;
      write(cell, gainText(AttributeType{type}, amount), ink::kWhite,
            {24.f + 200.f * float(line % 2), 84.f - 30.f * float(line / 2)});
      ++line;
    }
  }
}
