#include "view/legion/club/DiceView.h"

#include <numeric>

#include "command/RefusalCommand.h"
#include "engine/Text.h"
#include "engine/Ticker.h"
#include "manager/Game.h"
#include "model/LegionModel.h"
#include "model/RedDotModel.h"
#include "rules/data/Tables.h"
#include "view/legion/basic/TopMembers.h"

namespace {

constexpr float kRollTime = 0.9f;
constexpr int kFacesShown = 12;  // random faces before a die comes to rest

class Dice : public BaseItem {
 public:
  Dice() : BaseItem("view/legion/Dice") {}
  void show(int die, int face) {
    find<Sprite>("die" + std::to_string(die + 1))
        .setPicture("Resources/legion/die_" + std::to_string(face) + ".png");
  }
};

}  // namespace

DiceView::DiceView()
    : FieldView("Resources/legion/title_dice.png", "Resources/legion/dice.jpg"),
      dice_(find("figure").make<Dice>()),
      changed_(legionModel().onChange([this] {
        if (!rolling_) show();
      })) {
  showFigure("", "军团骰子");
  find("sumBg").setVisible(false);  // until they are thrown
  hint("每日可掷" + std::to_string(throwsADay) + "次，取最高点数。零点按名次发放军团贡献");
  show();
}

void DiceView::show() {
  const TopMembers top(
      legionModel().state().dice, [](int64_t points) { return std::to_string(points) + "点"; },
      "还没有人掷骰");
  showTop("今日排行", top.lines);
  const int left = throwsLeft(user().player(), user().now());
  std::vector<Fact> state{{"剩余次数", std::to_string(left) + "次", ink::kGreen}};
  if (const int own = top.ownPlace) {
    state.push_back({"当前排名", "第" + std::to_string(own) + "名", ink::kGold});
    if (const auto* award = tables().of<DicePlace>().find(own)) {
      state.push_back({"军团贡献", "+" + std::to_string(award->contribution)});
    }
  }
  showState("我的手气", state);
  auto& button = act("掷骰", [this] {
    if (rolling_) return;  // each throw is seen
    request_ = legionModel().ask("legion.throw_dice", {}, [this](const Reply& reply) {
      roll(reply.get<std::vector<int>>("dice"));
    });
  });
  button.setEnabled(left > 0, wordsOf(noThrowsLeft));
  setRedDot(button, isLit("legion_dice"));
}

void DiceView::roll(std::vector<int> dice) {
  auto& shown = static_cast<Dice&>(dice_);
  shown.find("sumBg").setVisible(true);
  shown.find<Text>("sum").setText("");
  rolling_ = ticker().animate(
      kRollTime,
      [&shown, dice](float t) {
        for (int die = 0; die < int(dice.size()); ++die) {
          // Each comes to rest a little after the one before.
          const float rest = 0.6f + 0.1f * float(die);
          const int step = int(t * kFacesShown) * 7 + die * 5;
          shown.show(die, t >= rest ? dice[size_t(die)] : 1 + step % 6);
          shown.find("die" + std::to_string(die + 1)).setScale(t >= rest ? 1.15f : 1.3f);
        }
      },
      [this, &shown, dice] {
        for (int die = 0; die < int(dice.size()); ++die) {
          shown.show(die, dice[size_t(die)]);
          shown.find("die" + std::to_string(die + 1)).setScale(1.15f);
        }
        shown.find<Text>("sum").setText(
            std::to_string(std::accumulate(dice.begin(), dice.end(), 0)) + "点");
        rolling_.end();
        show();
      });
}
