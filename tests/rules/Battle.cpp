#include "rules/battle/Battle.h"

#include <gmock/gmock.h>

#include <map>

#include "rules/battle/Skill.h"
#include "rules/battle/Talent.h"
#include "rules/data/Fields.h"
#include "tests/rules/Shipped.h"

namespace {

using Change = BattleReport::Change;
using Move = BattleReport::Move;
using enum AttributeType;

template <class Row, class Type>
auto firstWith(Type Row::*member, Type type) {
  for (const Row& row : shippedTables().template of<Row>()) {
    if (row.*member == type) return row.id;
  }
  throw std::logic_error("no such row");
}

// A tank that seldom misses and never lands a critical hit.
Fighter tank(TankClass type = TankClass::None) {
  Fighter fighter{.type = type,
                  .commonSkill = firstWith(&Skill::target, SkillTarget::Opposite),
                  .compatSkill = firstWith(&Skill::target, SkillTarget::All),
                  .talent = firstWith(&Talent::type, TalentType::Hunter),
                  .attributes = {1000, 500, 5000}};
  fighter.attributes[Hit] = 100;
  return fighter;
}

Formation six(const Fighter& fighter) {
  Formation formation;
  formation.fill(fighter);
  return formation;
}

// How often the first side wins, of 200 battles in which each side attacks in half of them.
double winRate(const Formation& one, const Formation& other) {
  int won = 0;
  for (uint64_t seed = 0; seed < 100; ++seed) {
    won += fight(shippedTables(), one, other, seed).winner == Side::Attacker;
    won += fight(shippedTables(), other, one, seed).winner == Side::Defender;
  }
  return won / 200.0;
}

TEST(Battle, IsTheSameForTheSameSeed) {
  const auto trace = [](uint64_t seed) {
    const auto report = fight(shippedTables(), six(tank()), six(tank()), seed);
    std::vector<int64_t> all(report.hp.begin(), report.hp.end());
    for (const auto& effect : report.effects) all.push_back(effect.amount);
    return all;
  };
  EXPECT_EQ(trace(7), trace(7));
  EXPECT_NE(trace(7), trace(8));
}

TEST(Battle, CanBeFoughtAgainFromWhatWasStored) {
  Formation side = six(tank(TankClass::Light));
  side[2].reset();
  side[4]->lostHp = 700;
  std::string stored;
  Fields::append(stored, side);
  Formation again;
  Fields::read(Json::parse(stored), again);
  EXPECT_EQ(fight(shippedTables(), again, again, 7).hp, fight(shippedTables(), side, side, 7).hp);
}

TEST(Battle, EveryAttributeIsWorthHaving) {
  const std::map<AttributeType, int64_t> gains = {
      {Attack, 250}, {Defence, 500}, {Hp, 1200},     {Penetration, 40}, {PenetrationResistance, 40},
      {Morale, 4},   {Dodge, 200},   {Critical, 300}};
  for (const auto& [type, gain] : gains) {
    Fighter better = tank();
    better.attributes += Attributes(type, gain);
    EXPECT_GT(winRate(six(better), six(tank())), 0.7) << nameOf(type);
  }
}

TEST(Battle, ClassesHaveTheirPlaceInTheFormation) {
  Formation sound, reversed;
  for (size_t slot = 0; slot < 3; ++slot) {
    sound[slot] = reversed[slot + 3] = tank(TankClass::Heavy);
    sound[slot + 3] = reversed[slot] = tank(TankClass::Gun);
  }
  EXPECT_GT(winRate(sound, reversed), 0.8);
}

TEST(Battle, ShotsReachTheRearLineOnlyOnceTheFrontHasFallen) {
  Fighter patient = tank();
  patient.compatSkill = patient.commonSkill;
  const auto report = fight(shippedTables(), six(patient), six(patient), 1);
  std::array<int64_t, BattleReport::places> hp;
  hp.fill(patient.attributes[Hp]);
  for (const auto& effect : report.effects) {
    const size_t front = effect.place / 6 * 6;
    if (effect.place % 6 >= 3) {
      ASSERT_EQ(hp[front] + hp[front + 1] + hp[front + 2], 0);
    }
    hp[effect.place] = effect.hp;
  }
  EXPECT_EQ(hp, report.hp);
}

TEST(Battle, FullMoraleReleasesTheSecondSkill) {
  Fighter eager = tank();
  eager.attributes[Morale] = 9;  // four are enough
  const auto report = fight(shippedTables(), six(eager), six(tank()), 1);
  const auto& first = report.actions.front();
  EXPECT_EQ(first.move, Move::Release);
  EXPECT_EQ(first.endEffect - first.firstEffect, 6);
  EXPECT_EQ(first.morale, 0);
  EXPECT_EQ(report.actions[1].place, 6) << "the sides take turns";
}

TEST(Battle, TheAttackerLosesWhenTheRoundsRunOut) {
  Fighter fortress = tank();
  fortress.attributes[Hp] = 15'360'000'000;
  fortress.attributes[Attack] = 0;
  const Formation lone{std::nullopt, std::nullopt, std::nullopt, std::nullopt, fortress};
  const auto report = fight(shippedTables(), six(tank()), lone, 1);
  EXPECT_EQ(report.winner, Side::Defender);
  EXPECT_EQ(report.rounds, maxRounds);
  int64_t damage = 0;
  for (size_t place = 0; place < 6; ++place) damage += report.damage[place];
  EXPECT_EQ(report.hp[10], fortress.attributes[Hp] - damage);
}

TEST(Battle, LostHitPointsStayLostAndAnEmptySideLoses) {
  Fighter wreck = tank();
  wreck.lostHp = wreck.attributes[Hp];
  EXPECT_EQ(fight(shippedTables(), six(wreck), six(tank()), 1).winner, Side::Defender);
  EXPECT_EQ(fight(shippedTables(), six(tank()), six(wreck), 1).winner, Side::Attacker);
  EXPECT_EQ(fight(shippedTables(), Formation{}, Formation{}, 1).winner, Side::Defender);
}

TEST(Battle, ASkillHitsWhatItNames) {
  Formation enemies = six(tank());
  enemies[4]->lostHp = 100;
  enemies[5]->attributes[Attack] = 1100;
  const std::pair<SkillTarget, std::vector<int>> cases[] = {
      {SkillTarget::Opposite, {6}},  {SkillTarget::Rear, {9}},
      {SkillTarget::Weakest, {10}},  {SkillTarget::Strongest, {11}},
      {SkillTarget::Column, {6, 9}}, {SkillTarget::Line, {6, 7, 8}}};
  for (const auto& [target, places] : cases) {
    Fighter eager = tank();
    eager.attributes[Morale] = 9;
    eager.compatSkill = firstWith(&Skill::target, target);
    const auto report = fight(shippedTables(), six(eager), enemies, 1);
    std::vector<int> hit;
    for (size_t i = 0; i < report.actions[0].endEffect; ++i) {
      if (report.effects[i].change <= Change::Critical) hit.push_back(report.effects[i].place);
    }
    EXPECT_EQ(hit, places) << static_cast<int>(target);
  }
}

TEST(Battle, RatesAgainstCriticalHitsCountToo) {
  Fighter sharp = tank();
  sharp.attributes[Critical] = 500;
  for (const auto& [type, gain] :
       {std::pair{Resistance, 400}, {CriticalDamage, 1000}, {CriticalArmour, 1000}}) {
    Fighter better = sharp;
    better.attributes += Attributes(type, gain);
    EXPECT_GT(winRate(six(better), six(sharp)), 0.7) << nameOf(type);
  }
}

TEST(Battle, ACoverOfTheFirstRoundCountsOnlyThere) {
  Fighter covered = tank();
  covered.firstRoundCover = 200;
  EXPECT_GT(winRate(six(covered), six(tank())), 0.55);
  const auto shotIn = [&](const Fighter& target, int round) {
    const auto report = fight(shippedTables(), six(tank()), six(target), 3);
    for (const auto& action : report.actions) {
      if (action.round == round && action.place < 6)
        return report.effects[action.firstEffect].amount;
    }
    return int64_t{0};
  };
  EXPECT_LT(shotIn(covered, 1), shotIn(tank(), 1));
}

TEST(Battle, ALastStandCostsTheEnemyMorale) {
  Fighter stubborn = tank();
  stubborn.talent = firstWith(&Talent::type, TalentType::LastStand);
  const auto report = fight(shippedTables(), six(tank()), six(stubborn), 1);
  int losses = 0;
  for (const auto& effect : report.effects) {
    if (effect.change != Change::Morale) continue;
    ++losses;
    EXPECT_LT(effect.place, 6);
  }
  EXPECT_GT(losses, 0);
}

// Whatever skill or talent a tank has, a fifth more strength outweighs it.
TEST(Battle, StrengthOutweighsAnySkillOrTalent) {
  Fighter stronger = tank();
  stronger.attributes += Attributes(200, 100, 1000);
  const auto check = [&](const std::string& name, Fighter fighter) {
    EXPECT_LT(winRate(six(fighter), six(stronger)), 0.4) << name;
    fighter.attributes += Attributes(200, 100, 1000);
    EXPECT_GT(winRate(six(fighter), six(tank())), 0.6) << name;
  };
  std::map<std::pair<SkillTarget, SkillEffect>, const Skill*> skills;
  for (const auto& skill : shippedTables().of<Skill>())
    skills[{skill.target, skill.effect}] = &skill;
  for (const auto& [kind, skill] : skills) {
    Fighter fighter = tank();
    fighter.compatSkill = skill->id;
    check(skill->releasedText(), fighter);
  }
  std::map<TalentType, const Talent*> talents;  // the strongest of each type
  for (const auto& talent : shippedTables().of<Talent>()) {
    const Talent*& strongest = talents[talent.type];
    if (!strongest || strongest->amount < talent.amount) strongest = &talent;
  }
  for (const auto& [type, talent] : talents) {
    Fighter fighter = tank();
    fighter.talent = talent->id;
    check(talent->text(), fighter);
  }
}

}  // namespace
