#include "view/classicbattle/ClassicBattleView.h"

#include "engine/Button.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "model/GarageModel.h"
#include "model/RedDotModel.h"
#include "rules/garage/TankStrength.h"
#include "utils/NumberText.h"
#include "view/Entrance.h"
#include "view/activity/MoreAttempts.h"
#include "view/battle/showFight.h"
#include "view/classicbattle/ClassicBattleCard.h"
#include "view/common/HelpDialog.h"
#include "view/common/RedDot.h"
#include "view/garage/EmbattleDialog.h"
#include "widget/Amount.h"
#include "widget/ViewStack.h"

namespace {

constexpr int kHelp = 2;
constexpr const char* kTitle = "Resources/classicbattle/JDZY_0008.png";
constexpr float kApart = 335;  // distance between the cards' middles

const Entrance entrance{ModuleType::ClassicBattle, [] { openView<ClassicBattleView>(); }, nullptr,
                        [] { return classicsLeft(user().player(), user().now()); }};
const RedDotRule waits{"classicBattle", [] {
                         return hasAttempt(user().get<ClassicBattles>().attempts, classicTerms);
                       }};

}  // namespace

ClassicBattleView::ClassicBattleView()
    : BaseView("view/classicbattle/ClassicBattleView"),
      changed_(user().onChange([this] { show(); })) {
  hangFromTop({"jingdianzhanyi", "resource", "exitBtn"});
  find<Button>("embattleBtn").onClick([] {
    openView<EmbattleDialog>(EmbattleDialog::Battle{.title = kTitle, .go = {}});
  });
  find<Button>("refreshBtn").onClick([this] {
    const int64_t shown = user().get<ClassicBattles>().day;
    request_ = requests().send("classic.refresh", {{"day", shown}}, {});
  });
  find<Button>("helpBtn").onClick([] { openHelp(kHelp); });
  find<Button>("exitBtn").onClick([this] { close(); });
  find<Text>("refreshCost").setText(std::to_string(classicRefreshPrice));
  auto& power = find("powerBg").make<Text>("", 22);
  power.setName("ownPower");
  power.setPosition({172, 16});
  show();
  // Players who have only now reached the level have no battles yet.
  if (user().get<ClassicBattles>().offered.empty())
    request_ = requests().send("state.refresh", {}, {});
}

void ClassicBattleView::show() {
  const auto& state = user().get<ClassicBattles>();
  find<Text>("count").setText(std::to_string(classicsLeft(user().player(), user().now())) + "次");
  showAmount(find<Text>("diamond"), user().amount(AwardType::Diamond));
  const bool mayFight = mayPlay(state.attempts, classicTerms);
  const std::string whyNot = whyNotPlay(state.attempts, classicTerms);
  find<Button>("refreshBtn").setEnabled(mayFight, whyNot);
  const int64_t power = formationPower();
  find<Text>("ownPower").setText("我方战力: " + shortNumber(power));

  Node& area = find("cardPanel");
  area.removeChildren();
  float x = area.size().width / 2 - kApart * float(state.offered.size() - 1) / 2;
  for (const auto& offered : state.offered) {
    const ClassicBattle& battle = tables().of<ClassicBattle>().at(offered.battle);
    auto& card =
        area.make<ClassicBattleCard>(battle, offered.won, [this, id = battle.id] { start(id); });
    card.setPosition({x, area.size().height / 2});
    card.setName("card" + std::to_string(&offered - state.offered.data() + 1));
    card.find<Button>("startBtn").setEnabled(mayFight, whyNot);
    addRedDot(card.find("startBtn"), "classicBattle");
    x += kApart;
  }
}

void ClassicBattleView::start(int battle) {
  useAttempt(user().get<ClassicBattles>().attempts, classicTerms, "classic.buy_attempt",
             [this, battle] {
               request_ = requests().send("classic.fight", {{"battle", battle}},
                                          [](const Reply& reply) { showFight(reply); });
             });
}
