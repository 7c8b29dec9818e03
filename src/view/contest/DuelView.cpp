#include "view/contest/DuelView.h"

#include "command/RefusalCommand.h"
#include "manager/Game.h"
#include "model/GarageModel.h"
#include "utils/NumberText.h"
#include "view/Entrance.h"
#include "view/activity/MoreAttempts.h"
#include "view/battle/showFight.h"

namespace {

// By their worth, which tells how hard they are to beat.
Color colorOf(const DuelOpponent& opponent) {
  if (opponent.points >= hardPoints) return ink::kRed;
  return opponent.points >= evenPoints ? ink::kGold : ink::kGreen;
}

}  // namespace

DuelView::DuelView(const Look& look)
    : RoadView(look.title, look.background,
               [this](int card) {
                 static const char* const kinds[] = {"稳扎稳打", "势均力敌", "以弱胜强"};
                 const DuelOpponent& other = offered_[size_t(card)];
                 return RoadCard::Content{
                     .picture = "Resources/contest/duel_" + std::to_string(card + 1) + ".jpg",
                     .number = kinds[card % 3],
                     .name = other.name,
                     .state = "胜利得" + std::to_string(other.points) + "分",
                     .ready = true,
                     .odds = colorOf(other)};
               }),
      look_(look),
      changed_(user().onChange([this] { show(); })) {
  setName("DuelView");
  letWindBlow();
  blueButton(foot(), "布阵", [] { openModule(ModuleType::Formation); });
  load();
}

void DuelView::load() {
  loading_ = requests().sendQuietly(
      look_.open, {}, [this](const Reply&) { show(); },
      [this](Refusal why) {  // the contest is over
        close();
        showRefusal(why);
      });
  show();
}

void DuelView::show() {
  line(attemptsLine(look_.attempts(), look_.terms));
  const auto next = look_.offered();
  auto& challenge = act("挑战", [this] { compete(); });
  // The answer may bring others than those in sight.
  challenge.setEnabled(
      !loading_ && !next.empty() && mayPlay(look_.attempts(), look_.terms),
      loading_ || next.empty() ? "正在匹配对手" : whyNotPlay(look_.attempts(), look_.terms));
  setRedDot(challenge, !next.empty() && hasAttempt(look_.attempts(), look_.terms));
  if (next.empty()) return;  // no answer yet
  const bool first = offered_.empty();
  const bool same = !first && offered_.front().name == next.front().name;
  offered_ = next;
  if (same) return refresh();
  showCards(int(offered_.size()), first ? 1 : chosen());
}

void DuelView::showChosen() {
  const DuelOpponent& other = offered_[size_t(chosen())];
  tell({.name = levelLine(other.level, other.district) + " " + other.name,
        .power = "对方战力 " + shortNumber(other.power),
        .advice = "我方战力 " + shortNumber(formationPower()) + "，" + look_.reward,
        .color = colorOf(other)});
}

void DuelView::compete() {
  useAttempt(look_.attempts(), look_.terms, look_.buy, [this] {
    request_ = requests().send(
        look_.compete, {{"opponent", chosen()}},
        [this, points = offered_[size_t(chosen())].points](const Reply& reply) {
          FightEnding ending{.gain = "战绩+" + std::to_string(points) + "分", .another = true};
          if (hasAttempt(look_.attempts(), look_.terms))
            ending.next = {"继续挑战", [this] { compete(); }};
          showFight(reply, std::move(ending));
        },
        [this](Refusal why) {
          if (why == opponentChanged) load();
        });
  });
}
