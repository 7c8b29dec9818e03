#include "view/arena/ArenaCell.h"

#include "engine/Button.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "manager/Game.h"
#include "model/StrongModel.h"
#include "rules/Texts.h"
#include "rules/garage/Odds.h"
#include "utils/NumberText.h"
#include "utils/TankPictures.h"
#include "view/template/Parts.h"

namespace {

constexpr float kTanks = 110, kTankStep = 122, kTankHeight = 80;

}  // namespace

ArenaCell::ArenaCell(const ArenaOpponent& opponent, std::function<void()> challenge)
    : BaseItem("view/arena/ArenaCell") {
  find<Text>("rank").setText(clientText(tables(), kArenaPlace, {opponent.place}));
  find<Text>("player").setMaxWidth(360);
  find<Text>("player").setText(opponent.name);
  auto& power = find<Text>("fight_power");
  // Who has less power can still be the better one.
  power.setText("战力 " + shortNumber(opponent.power) +
                (opponent.odds < goodOdds ? " " + oddsText(opponent.odds) : ""));
  power.setTextColor(colorOfOdds(opponent.odds));
  find<Button>("btn").onClick(std::move(challenge));
  // The design leaves the room below the names empty: show the opponent's tanks there.
  float x = kTanks;
  for (const TankId tank : opponent.tanks) {
    auto& picture = layout().make<Sprite>(tankIcon(tank));
    picture.setScale(0.78f);
    picture.setPosition({x, kTankHeight});
    x += kTankStep;
  }
}
