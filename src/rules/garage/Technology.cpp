#include "rules/garage/Technology.h"

#include "rules/Commander.h"
#include "rules/Unlocks.h"
#include "rules/data/Tables.h"

template struct SectionOf<Laboratory>;

int64_t Technology::amountAt(int level) const {
  const int64_t first = amount;
  switch (attribute) {
    // Grows as tanks do: level 10 brings 12 times as much as the first, level 100 over 2000 times.
    case AttributeType::Attack:
    case AttributeType::Defence:
    case AttributeType::Hp:
      return first * level * (500 + level * level) / 500;
    case AttributeType::Penetration:
    case AttributeType::PenetrationResistance:
      return first * (level + 3) / 4;  // in per cent, the others in thousandths
    default:
      return first * level;
  }
}

std::string Technology::picture() const {
  return "Resources/technology/" + std::to_string(static_cast<int>(id)) + ".png";
}

Technology Technology::read(const Record& r) {
  return {.id = r.id<TechnologyId>(),
          .group = r.integer("template"),
          .name = r.text("name"),
          .attribute = r.integer<AttributeType>("attr_type"),
          .amount = r.integer("amount"),
          .openLevel = r.integer("open_level")};
}

ResearchState researchOf(const Player& player, TechnologyId technology) {
  const auto& all = player.get<Laboratory>().technologies;
  const auto known = all.find(technology);
  return known == all.end() ? ResearchState{} : known->second;
}

std::optional<Refusal> whyNotActivate(const Player& player, const Technology& technology) {
  if (player.get<Commander>().level < technology.openLevel) return featureClosed;
  if (researchOf(player, technology.id).level > 0) return technologyActive;
  return std::nullopt;
}

std::optional<Refusal> whyNotResearch(const Player& player, const Technology& technology,
                                      Time now) {
  const int level = researchOf(player, technology.id).level;
  if (level == 0) return technologyInactive;
  if (level >= technologyLevelCap(player.get<Commander>().level)) return technologyAtCap;
  return whyNotPay(player, AwardType::TechBook, researchBooks(level), now);
}

Attributes technologyBonus(const Tables& tables, const Player& player, TankId) {
  Attributes bonus;
  for (const auto& [id, state] : player.get<Laboratory>().technologies) {
    const Technology& technology = tables.of<Technology>().at(id);
    bonus[technology.attribute] += technology.amountAt(state.level);
  }
  return bonus;
}
