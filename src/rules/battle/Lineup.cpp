#include "rules/battle/Lineup.h"

#include "rules/TextValues.h"
#include "rules/data/Tables.h"

namespace {

constexpr unsigned laneCount = formationSlots / 2;
constexpr int mediumMorale = 2;

const TextValue battleTexts[] = {
    {"medium_morale", mediumMorale}, {"full_morale", fullMorale}, {"rounds", maxRounds}};

Side enemyOf(Side side) {
  return side == Side::Attacker ? Side::Defender : Side::Attacker;
}

unsigned firstPlaceOf(Side side) {
  return side == Side::Attacker ? 0 : formationSlots;
}

Places frontLine(Side side) {
  return Places(0b000111u << firstPlaceOf(side));
}
Places rearLine(Side side) {
  return Places(0b111000u << firstPlaceOf(side));
}

unsigned pickFrom(Places places, Random& random) {
  int count = 0;
  places.each([&](unsigned) { ++count; });
  auto skip = random.between(0, count - 1);
  unsigned picked = places.first();
  places.each([&](unsigned place) {
    if (skip-- == 0) picked = place;
  });
  return picked;
}

}  // namespace

int startMorale(const Fighter& fighter) {
  const auto own = static_cast<int>(fighter.attributes[AttributeType::Morale]);
  return std::clamp(own + (fighter.type == TankClass::Medium ? mediumMorale : 0), 0, fullMorale);
}

Lineup::Lineup(const Tables& tables, const Formation& attacker, const Formation& defender) {
  place(tables, attacker, firstPlaceOf(Side::Attacker));
  place(tables, defender, firstPlaceOf(Side::Defender));
}

void Lineup::place(const Tables& tables, const Formation& formation, unsigned firstPlace) {
  const auto& skills = tables.of<Skill>();
  const auto& talents = tables.of<Talent>();
  for (unsigned slot = 0; slot < formationSlots; ++slot) {
    if (!formation[slot]) continue;
    const Fighter& fighter = *formation[slot];
    BattleTank& tank = tanks_[firstPlace + slot];
    tank = {.fighter = &fighter,
            .common = &skills.at(fighter.commonSkill),
            .compat = &skills.at(fighter.compatSkill),
            .talent = &talents.at(fighter.talent),
            .fullHp = fighter.attributes[AttributeType::Hp],
            .hp = fighter.attributes[AttributeType::Hp] - fighter.lostHp,
            .attack = fighter.attributes[AttributeType::Attack],
            .defence = fighter.attributes[AttributeType::Defence],
            .morale = startMorale(fighter),
            .place = static_cast<uint8_t>(firstPlace + slot)};
    if (tank.alive()) alive_.add(tank.place);
  }
}

Places Lineup::alive(Side side) const {
  return alive_ & Places(0b111111u << firstPlaceOf(side));
}

// In the near line if anyone is left there: the tank in this lane, or the next one.
unsigned Lineup::opposite(unsigned lane, Places nearLine, Places farLine) const {
  static constexpr unsigned lanes[laneCount][laneCount] = {{0, 1, 2}, {1, 0, 2}, {2, 1, 0}};
  const Places line = (nearLine & alive_).empty() ? farLine & alive_ : nearLine & alive_;
  const unsigned start = line.first() / laneCount * laneCount;
  for (const unsigned next : lanes[lane]) {
    if (line.has(start + next)) return start + next;
  }
  return line.first();
}

Places Lineup::targetsOf(const BattleTank& shooter, SkillTarget target, Random& random) const {
  const Side enemy = enemyOf(shooter.side());
  const Places enemies = alive(enemy);
  const unsigned lane = shooter.place % laneCount;
  const unsigned opposed = opposite(lane, frontLine(enemy), rearLine(enemy));
  Places targets;
  switch (target) {
    case SkillTarget::Opposite:
      targets.add(opposed);
      break;
    case SkillTarget::Rear:
      targets.add(opposite(lane, rearLine(enemy), frontLine(enemy)));
      break;
    case SkillTarget::Weakest: {
      unsigned weakest = enemies.first();
      enemies.each([&](unsigned place) {
        if (tanks_[place].hp < tanks_[weakest].hp) weakest = place;
      });
      targets.add(weakest);
      break;
    }
    case SkillTarget::Strongest: {
      unsigned strongest = enemies.first();
      enemies.each([&](unsigned place) {
        if (tanks_[place].attack > tanks_[strongest].attack) strongest = place;
      });
      targets.add(strongest);
      break;
    }
    case SkillTarget::Column:
      targets.add(opposed);
      if (tanks_[opposed].inFront()) targets.add(opposed + laneCount);
      break;
    case SkillTarget::Line:
      targets = tanks_[opposed].inFront() ? frontLine(enemy) : rearLine(enemy);
      break;
    case SkillTarget::Two: {
      const unsigned one = pickFrom(enemies, random);
      Places others = enemies;
      others.remove(one);
      targets.add(one);
      if (!others.empty()) targets.add(pickFrom(others, random));
      break;
    }
    case SkillTarget::All:
      targets = enemies;
      break;
  }
  return targets & alive_;
}
