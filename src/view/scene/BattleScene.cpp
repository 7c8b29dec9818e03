#include "view/scene/BattleScene.h"

#include <algorithm>
#include <numeric>

#include "engine/Display.h"
#include "manager/Game.h"
#include "utils/NumberText.h"
#include "view/battle/BattleHeader.h"
#include "view/battle/BattleResultView1.h"
#include "view/battle/BattleResultView2.h"
#include "view/battle/Fog.h"
#include "view/battle/WhiteTank.h"
#include "view/common/StandardButton.h"
#include "view/style/Type.h"
#include "widget/SceneTransition.h"
#include "widget/ViewStack.h"

namespace {

constexpr Vec2 kNext{630, 116};  // on a result page

constexpr float kSpeeds[] = {1, 2, 4};

size_t chosenSpeed() {
  return size_t(std::clamp(settings().battleSpeed(), 0, int(std::size(kSpeeds)) - 1));
}

bool isOwn(const FightSide& side) {
  const Commander& own = user().commander();
  return side.player == PlayerId{} ? side.name == own.name : side.player == own.id;
}

// Such as a drill that was shared in the chat.
bool isBetweenOthers(const FightRecord& fight) {
  return !isOwn(fight.attacker) && !isOwn(fight.defender) && fight.defender.head > 0;
}

}  // namespace

BattleScene::BattleScene(FightRecord fight, BattleEnd end)
    : BaseView("view/battle/BattleView"),
      fight_(std::move(fight)),
      end_(std::move(end)),
      report_(::replay(tables(), fight_)) {
  if (isBetweenOthers(fight_)) {
    end_.gain = (winner() == Side::Attacker ? fight_.attacker : fight_.defender).name + "获胜";
  }
  if (isAgainstBoss(fight_) && end_.lines.empty()) {  // seen again, or by others: no boss is beaten
    const auto& damage = report_.damage;
    const int64_t sum =
        std::accumulate(damage.begin(), damage.begin() + formationSlots, int64_t{0});
    end_.lines = {"造成伤害 " + shortNumber(sum)};
  }
  auto map = std::make_unique<Sprite>("Resources/battle/map/" + std::to_string(fight_.background) +
                                      ".jpg");
  map->setName("BattleMap");
  map->setZ(-4);
  map_ = &layout().add(std::move(map));
  auto header = std::make_unique<BattleHeader>(fight_.attacker, fight_.defender);
  header->setZ(-1);
  header_ = &layout().add(std::move(header));

  if (hasWhiteTank(fight_)) {
    fog_ = &layout().make<Fog>();
    fog_->setZ(-2);
  }

  find<Button>("skipBtn").onClick([this] { skip(); });
  find<ImageView>("speedBtn").onClick([this] {
    settings().setBattleSpeed(int((chosenSpeed() + 1) % std::size(kSpeeds)));
    showSpeed();
  });
  play();
  revealScene();
}

void BattleScene::fit() {
  BaseView::fit();
  // Header and field keep their places to the controls, as one canvas in the middle. The header
  // hangs from the screen's edge, which on high screens is above the stage.
  const Size size = layout().size();
  const Vec2 corner{(size.width - canvas().width) / 2, 0};
  const float above = Display::get().above() / layout().scale().y;
  header_->setPosition({corner.x, above});
  Node& round = find("roundLabel");
  round.setPosition({round.position().x, round.rules()->position.y + above});
  if (field_) {
    field_->setPosition(corner);
    field_->fit(size.width);
  }

  const Rect screen = Display::get().screen();
  const Size map = map_->size();
  map_->setPosition({size.width / 2, size.height / 2});
  if (fog_) fog_->setPosition(map_->position());
  map_->setScale(std::max(screen.width / map.width, screen.height / map.height) /
                 layout().scale().x);
}

void BattleScene::play() {
  if (field_) field_->remove();
  map_->setColor({});
  auto field = std::make_unique<BattleField>(fight_, report_, *map_);
  field->setZ(-3);
  field_ = &layout().add(std::move(field));
  auto& round = find<Text>("roundLabel");
  type::onPicture(round);
  const auto showRound = [&round](int number) {
    round.setText(std::to_string(number) + "/" + std::to_string(maxRounds) + "回合");
  };
  showRound(1);
  rounds_ = field_->roundBegins.listen(showRound);
  showSpeed();
  field_->play([this] { finish(); });
}

void BattleScene::showSpeed() {
  field_->setSpeed(kSpeeds[chosenSpeed()]);
  find<ImageView>("speedBtn")
      .setPicture("Resources/battle/speed_" + std::to_string(chosenSpeed() + 1) + ".png");
}

void BattleScene::skip() {
  field_->showEnd();
  finish();
}

Node* BattleScene::offerNext(Node& page) const {
  if (end_.next.name.empty()) return nullptr;
  auto& button =
      page.make<StandardButton>(StandardButton::Skin::Red, end_.next.name, end_.next.open);
  button.setName("next");
  button.setPosition(kNext);
  return &button;
}

void BattleScene::finish() {
  if (views().top() != this) return;  // the result is shown already
  field_->stop();
  if (end_.over) return end_.over();
  if (end_.lines.empty())
    openView<BattleResultView1>(*this);
  else
    openView<BattleResultView2>(*this);
}

Side BattleScene::side() const {
  if (isBetweenOthers(fight_)) return winner();
  return isOwn(fight_.defender) && !isOwn(fight_.attacker) ? Side::Defender : Side::Attacker;
}

void BattleScene::replay() {
  play();
  fit();
}

void BattleScene::leave() {
  const auto then = end_.leave;
  close();
  revealScene();
  if (then) then();
}
