#include "view/classicbattle/ClassicBattleCard.h"

#include <algorithm>

#include "engine/Button.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "model/GarageModel.h"
#include "model/StrongModel.h"
#include "rules/garage/TankStrength.h"
#include "utils/NumberText.h"
#include "view/classicbattle/ClassicBattleTip.h"
#include "view/common/AwardRow.h"
#include "view/style/Type.h"
#include "view/template/Parts.h"
#include "widget/ViewStack.h"

namespace {

constexpr int kStars = 5;
constexpr float kAward = 52;  // distance between two awards

// An enemy of no more power than one's own can still win most fights.
int64_t powerFor(const ClassicBattle& battle) {
  const int64_t own = formationPower(), usual = recommendedPower(tables(), battle);
  if (own < usual) return usual;
  const FightRecord fight =
      classicFight(tables(), battle, {.formation = formationOf(tables(), user().player())});
  const Formation& attacker = fight.attacker.formation;
  const int64_t missing = powerMissing(attacker, fight.defender.formation);
  return missing > 0 ? own + missing * own / fightPower(attacker) : usual;
}

}  // namespace

ClassicBattleCard::ClassicBattleCard(const ClassicBattle& battle, bool won,
                                     std::function<void()> start)
    : BaseItem("view/classicbattle/ClassicBattleCard") {
  find<Text>("battleName").setText(battle.name);
  find<Text>("story").setStyle(type::small(ink::kCream));
  find<Text>("story").setText(battle.story);
  find<Sprite>("img").setPicture("Resources/classicbattle/" + std::to_string(battle.picture) +
                                 ".jpg");
  for (int star = battle.stars + 1; star <= kStars; ++star) {
    find("star" + std::to_string(star)).setVisible(false);
  }
  const int64_t needed = powerFor(battle);
  auto& power = find<Text>("power");
  type::onPicture(power);
  power.setText("推荐战斗力:" + shortNumber(needed));
  const bool strong = formationPower() >= needed;
  power.setTextColor(strong ? ink::kGreen : ink::kRed);

  // A victory brings one of these supplies: show the largest amount of each kind.
  auto& rule = make<Text>("随机得一种，数量至多如下");
  rule.setStyle(type::small(ink::kQuiet));
  rule.setPosition({0, -84});
  AwardList awards;
  for (const auto& supplies : battle.supplies) {
    for (const AwardEntry& award : supplies.award) {
      const auto same = std::find_if(awards.begin(), awards.end(), [&](const AwardEntry& other) {
        return other.type == award.type && other.id == award.id;
      });
      if (same == awards.end())
        awards.push_back(award);
      else
        same->num = std::max(same->num, award.num);
    }
  }
  auto& row = make<Node>("awards");
  row.setPosition({-kAward * float(awards.size() - 1) / 2, -128});
  row.setScale(kAward / 122);
  showAwardRow(row, awards);

  auto& picture = make<Panel>();
  picture.setName("about");
  picture.setPosition({-130, 51});
  picture.setSize({261, 138});
  picture.onClick([&battle] { openView<ClassicBattleTip>(battle); });

  find<Button>("startBtn").onClick(std::move(start));
  find("startBtn").setVisible(!won);
  auto& mark = find<Sprite>("ZJM_1_3");
  mark.setVisible(won);
  mark.setPicture("Resources/classicbattle/won.png");
  mark.setPosition({0, find("startBtn").position().y});
}
