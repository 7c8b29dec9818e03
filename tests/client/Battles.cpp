#include <gtest/gtest.h>

#include <algorithm>

#include "engine/Display.h"
#include "manager/Game.h"
#include "rules/battle/FightRecord.h"
#include "tests/Assets.h"
#include "tests/rules/Shipped.h"
#include "tests/server/TestFolder.h"
#include "view/battle/BattleField.h"
#include "widget/ViewStack.h"

namespace {

int pipsOf(Node& tank) {
  int pips = 0;
  for (const char* pip : {"bar1", "bar2", "bar3", "bar4"}) {
    pips += tank.find("BattleMoraleBar").find(pip).visible();
  }
  return pips;
}

// Of the tanks that still stand.
std::vector<int> moraleOn(Node& field) {
  std::vector<int> shown;
  for (const auto& node : field.find("ground").children()) {
    if (node->name() == "tank" && node->find("bars").visible()) shown.push_back(pipsOf(*node));
  }
  std::ranges::sort(shown);
  return shown;
}

// Also of what befalls a tank in its own turn: these repair themselves, and disable each other.
TEST(BattleField, ShowsTheMoraleThatTheReportTells) {
  Display display{{.title = "test", .hidden = true}};
  ViewStack stack;
  setViews(&stack);
  const TestFolder profile;
  const Game game{{.home = std::filesystem::canonical("/proc/self/exe").parent_path(),
                   .profile = profile / ""}};
  Fighter tank{.tank = TankId{52},
               .commonSkill = SkillId{5},
               .compatSkill = SkillId{295},
               .talent = shippedTables().of<TankModel>().at(TankId{52}).talent};
  tank.attributes[AttributeType::Attack] = 100;
  tank.attributes[AttributeType::Hp] = 900;
  FightRecord record{.seed = 7};
  record.attacker.formation.fill(tank);
  record.defender.formation.fill(tank);
  const BattleReport report = fight(shippedTables(), record);

  Node map;
  BattleField field(record, report, map);
  bool isOver = false;
  field.play([&] { isOver = true; });
  while (!isOver) ticker().advance(0.02f);
  BattleField skipped(record, report, map);
  skipped.play({});
  for (int frame = 0; frame < 300; ++frame) ticker().advance(0.02f);
  skipped.showEnd();

  std::array<int, BattleReport::places> morale{};
  for (const auto& action : report.actions) {
    for (size_t i = action.firstEffect; i < action.endEffect; ++i) {
      morale[report.effects[i].place] = report.effects[i].morale;
    }
    morale[action.place] = action.morale;
  }
  std::vector<int> told;
  for (size_t place = 0; place < report.hp.size(); ++place) {
    if (report.hp[place] > 0) told.push_back(morale[place]);
  }
  std::ranges::sort(told);
  EXPECT_EQ(moraleOn(field), told);
  EXPECT_EQ(moraleOn(skipped), told);
}

}  // namespace
