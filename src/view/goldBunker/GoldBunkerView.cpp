#include "view/goldBunker/GoldBunkerView.h"

#include "command/AwardCommand.h"
#include "command/RefusalCommand.h"
#include "engine/Button.h"
#include "manager/Game.h"
#include "model/GarageModel.h"
#include "model/RedDotModel.h"
#include "model/StrongModel.h"
#include "rules/Unlocks.h"
#include "rules/garage/TankStrength.h"
#include "rules/modes/GoldBunker.h"
#include "utils/NumberText.h"
#include "view/Entrance.h"
#include "view/activity/MoreAttempts.h"
#include "view/battle/showFight.h"
#include "view/common/BuyNumDialog.h"
#include "view/common/HelpDialog.h"
#include "widget/Toast.h"
#include "widget/ViewStack.h"

namespace {

constexpr int kHelp = 24;

const GoldBunker& bunker() {
  return user().get<GoldBunker>();
}

const Entrance entrance{ModuleType::GoldBunker, [] { openView<GoldBunkerView>(); }, nullptr,
                        [] { return bunker().attempts.left(bunkerTerms, user().now()); }};
const RedDotRule waits{"gold_bunker", [] {
                         const Player& player = user().player();
                         return hasAttempt(bunker().attempts, bunkerTerms) ||
                                !whyNotGoDown(player) ||
                                !whyNotTakeBunkerDaily(player, user().now());
                       }};

const Advice alloysBelow{
    ModuleType::GoldBunker, [](Advisor& advisor) {
      if (whyNotGoDown(user().player()) && !hasAttempt(bunker().attempts, bunkerTerms)) return;
      advisor.lead({.name = "获取合金", .line = unlockOf(tables(), "gold_bunker").introduction});
    }};

bool isUnderWay() {
  return bunker().next && !bunker().lost;
}

// For diamonds, after a defeat. A free run comes first.
bool continues() {
  return mayContinueBunker(user().player()) && !hasAttempt(bunker().attempts, bunkerTerms);
}

int nextFloor() {
  return isUnderWay() || continues() ? bunker().next : firstFoughtFloor(tables(), user().player());
}

int cardOf(int floor) {
  return (floor - 1) / floorsToChest;
}

std::string chestName(int floor) {
  return std::to_string(floor) + "层宝箱";
}

}  // namespace

RoadCard::Content GoldBunkerView::contentOf(int card) const {
  const int floor = (card + 1) * floorsToChest;
  const bool isNext = card == cardOf(next_);
  return {.picture = "Resources/goldBunker/" + std::to_string(card % 5 + 1) + ".png",
          .number = chestName(floor),
          .name = std::to_string(floor - floorsToChest + 1) + "-" + std::to_string(floor) + "层",
          .state = isNext                      ? "下一个宝箱"
                   : floor <= bunker().deepest ? "曾经到达"
                                               : "尚未到达",
          .ready = isNext,
          .whole = true};
}

GoldBunkerView::GoldBunkerView()
    : RoadView("Resources/goldBunker/title.png", "Resources/goldBunker/bg.jpg",
               [this](int card) { return contentOf(card); }),
      changed_(user().onChange([this] { show(); })) {
  blueButton(foot(), "布阵", [] { openModule(ModuleType::Formation); });
  above(1, "玩法", [] { openHelp(kHelp); });
  next_ = nextFloor();
  showCards(bunkerFloors(tables()).rows().back().id / floorsToChest, cardOf(next_));
  show();
}

void GoldBunkerView::show() {
  next_ = nextFloor();
  line(attemptsLine(bunker().attempts, bunkerTerms));
  note((bunker().deepest > 0 ? "最深" + std::to_string(bunker().deepest) + "层" : "尚未下探") +
       "，越深奖励越多");
  const auto noDaily = whyNotTakeBunkerDaily(user().player(), user().now());
  auto& daily = above(2, "每日奖励", [this] {
    request_ = requests().send("gold_bunker.take_daily", {},
                               [](const Reply& reply) { showAwards(reply.awards()); });
  });
  daily.setEnabled(!noDaily, wordsOf(noDaily));
  daily.setRedDot(!noDaily);
  const bool mayContinue = mayContinueBunker(user().player()), pays = continues();
  const char* const beginning = mayContinue ? "重新开始" : "开始挑战";
  const auto begin = [this] { enter(); };
  const auto goOn = [this] { goOnForDiamonds(); };
  auto& next = isUnderWay() ? act("继续前进", [this] { fight(); })
               : pays       ? act("继续挑战", goOn)
                            : act(beginning, begin);
  next.setEnabled(isUnderWay() || mayContinue || mayPlay(bunker().attempts, bunkerTerms),
                  whyNotPlay(bunker().attempts, bunkerTerms));
  setRedDot(next, isUnderWay() || hasAttempt(bunker().attempts, bunkerTerms));
  auto& other = pays ? above(3, beginning, begin) : above(3, "继续挑战", goOn);
  other.setVisible(mayContinue && mayPlay(bunker().attempts, bunkerTerms));
  refresh();
}

void GoldBunkerView::showChosen() {
  const int chest = (chosen() + 1) * floorsToChest;
  const bool isNext = chosen() == cardOf(next_);
  const SideStage& floor = bunkerFloors(tables()).at(isNext ? next_ : chest);
  const Formation guards = formationOf(tables().of<Monster>("gold_bunker_monster"), floor.enemies);
  const Formation own = formationOf(tables(), user().player());
  const std::string chance = isNext ? riskText(own, guards) : "";
  // The awards lie in the chest, which may be some floors below these guards, and the button beside
  // them always leads to the next floor, whatever chest is looked at.
  tell({.name = chestName(chest),
        .power = std::to_string(floor.id) + "层守军战力 " + shortNumber(fightPower(guards)),
        .advice = isNext ? "我方战力 " + shortNumber(fightPower(own)) +
                               (chance.empty() ? "" : "  " + chance)
                         : "挑战从第" + std::to_string(next_) + "层开始",
        .color = isNext ? colorOfOdds(own, guards) : ink::kGreen,
        .awards = tables().of<BunkerChest>().at(chest).award});
}

void GoldBunkerView::goOnForDiamonds() {
  openView<BuyNumDialog>(
      continuePrice, "从第" + std::to_string(bunker().next) + "层继续挑战的机会", [this] {
        request_ = requests().send("gold_bunker.continue", {}, [this](const Reply&) { fight(); });
      });
}

void GoldBunkerView::enter() {
  useAttempt(bunker().attempts, bunkerTerms, "gold_bunker.buy_attempt", [this] {
    request_ = requests().send("gold_bunker.enter", {}, [this](const Reply& reply) {
      if (reply.awards().empty()) return fight();
      // What lay on the way to the first battle, which follows.
      begins_ = true;
      toast("守军望风而逃，直达第" + std::to_string(bunker().next) + "层");
      showAwards(reply.awards());
    });
  });
}

void GoldBunkerView::resumed() {
  if (std::exchange(begins_, false)) fight();
}

void GoldBunkerView::fight() {
  const int floor = bunker().next;
  request_ = requests().send("gold_bunker.fight", {}, [this, floor](const Reply& reply) {
    choose(cardOf(next_));
    FightEnding ending{.gain = "突破第" + std::to_string(floor) + "层"};
    if (isUnderWay()) ending.next = {"继续前进", [this] { fight(); }};
    showFight(reply, std::move(ending));
  });
}
