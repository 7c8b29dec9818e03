#include "view/battle/BattleField.h"

#include <algorithm>

#include "manager/Game.h"
#include "rules/FightRecord.h"
#include "rules/Skill.h"
#include "utils/NumberText.h"
#include "view/battle/CompatSkillView.h"
#include "view/battle/Effects.h"

namespace {

constexpr Size kField{960, 640};

// Where a place's tank stands. The lines of both sides face each other across the middle; what is
// further up is further away, and smaller.
struct Stand {
  Vec2 position;
  float scale;
};
Stand standOf(size_t place) {
  constexpr float heights[] = {352, 216, 66}, scales[] = {0.74f, 0.86f, 1.f};
  const size_t slot = place % formationSlots, row = slot % 3;
  const bool isFront = slot < 3, isAttacker = place < formationSlots;
  const float fromMiddle = (isFront ? 126.f : 296.f) + 26 * float(row);
  const float x = kField.width / 2 + (isAttacker ? -fromMiddle : fromMiddle);
  return {{x, heights[row]}, scales[row]};
}

}  // namespace

BattleField::BattleField(const FightRecord& fight, const BattleReport& report)
    : Node("BattleField"), fight_(fight), report_(report) {
  setSize(kField);
  ground_ = &make<Node>("ground");
  air_ = &make<Node>("air");
  for (size_t place = 0; place < tanks_.size(); ++place) {
    const Side side = place < formationSlots ? Side::Attacker : Side::Defender;
    const FightSide& from = side == Side::Attacker ? fight.attacker : fight.defender;
    const auto& fighter = from.formation[place % formationSlots];
    if (!fighter || fighter->lostHp >= fighter->attributes[AttributeType::Hp]) continue;
    auto& tank = ground_->make<Tank>(*fighter, side, time_);
    const Stand stand = standOf(place);
    tank.setPosition(stand.position);
    tank.setScale(stand.scale);
    tank.setZ(int(place % 3));
    tank.setMorale(startMorale(*fighter));
    tanks_[place] = &tank;
  }
}

void BattleField::after(float seconds, std::function<void()> then) {
  step_ = time_.after(seconds, std::move(then));
}

void BattleField::play(std::function<void()> finished) {
  finished_ = std::move(finished);
  frame_ = ticker().everyFrame([this](float seconds) { time_.advance(seconds * speed_); });
  for (Tank* tank : tanks_) {
    if (tank) tank->rollIn(0.9f);
  }
  after(1.2f, [this] { next(); });
}

void BattleField::next() {
  if (action_ == report_.actions.size()) {
    return after(1.3f, [this] {
      frame_.end();
      if (const auto finished = finished_) finished();
    });
  }
  const BattleReport::Action& action = report_.actions[action_++];
  if (action.round != round_) roundBegins(round_ = action.round);
  Tank* tank = tanks_[action.place];
  if (!tank) return next();
  switch (action.move) {
    case BattleReport::Move::Disabled:
      floatText(*air_, time_, tank->middle(), FloatingText::Miss, "瘫痪");
      return after(0.35f, [this] { next(); });
    case BattleReport::Move::Release:
      return release(action);
    case BattleReport::Move::Shot:
      return fire(action);
  }
}

void BattleField::release(const BattleReport::Action& action) {
  const FightSide& side = action.place < formationSlots ? fight_.attacker : fight_.defender;
  const Fighter& fighter = *side.formation[action.place % formationSlots];
  tanks_[action.place]->glow();
  air_->make<CompatSkillView>(
      fighter, action.place < formationSlots ? Side::Attacker : Side::Defender, time_);
  after(0.75f, [this, &action] { fire(action); });
}

void BattleField::fire(const BattleReport::Action& action) {
  const bool strongly = action.move == BattleReport::Move::Release;
  Tank& shooter = *tanks_[action.place];
  shooter.recoil(strongly);
  shooter.setMorale(action.morale);
  muzzleFlash(*air_, time_, shooter.muzzle(), action.place < formationSlots,
              (strongly ? 1.6f : 1.f) * shooter.scale().y);
  for (size_t i = action.firstEffect; i < action.endEffect; ++i) {
    const BattleReport::Effect& effect = report_.effects[i];
    Tank* target = tanks_[effect.place];
    if (!target) continue;
    const bool isShell = effect.change <= BattleReport::Change::Critical;
    if (!isShell) {
      strike(effect, strongly);
      continue;
    }
    shoot(*air_, time_, shooter.muzzle(), target->middle(), strongly,
          [this, &effect, strongly] { strike(effect, strongly); });
  }
  after(strongly ? 0.95f : 0.55f, [this] { next(); });
}

void BattleField::strike(const BattleReport::Effect& effect, bool strongly) {
  Tank& tank = *tanks_[effect.place];
  const Vec2 at = tank.middle() + Vec2{0, 24};
  const std::string amount = shortNumber(effect.amount);
  using Change = BattleReport::Change;
  switch (effect.change) {
    case Change::Miss:
      floatText(*air_, time_, at, FloatingText::Miss, "闪避");
      break;
    case Change::Hit:
    case Change::Critical: {
      const bool isCritical = effect.change == Change::Critical;
      explode(*air_, time_, tank.middle(), (strongly ? 1.3f : 0.85f) * tank.scale().y);
      if (isCritical || strongly) shake(isCritical && strongly ? 12 : 7);
      floatText(*air_, time_, at, isCritical ? FloatingText::Critical : FloatingText::Damage,
                (isCritical ? "暴击-" : "-") + amount);
      tank.hit(effect.hp);
      break;
    }
    case Change::Repair:
      floatText(*air_, time_, at, FloatingText::Repair, "+" + amount);
      tank.repair(effect.hp);
      break;
    case Change::Morale:
      floatText(*air_, time_, at, FloatingText::Morale,
                (effect.amount < 0 ? "士气" : "士气+") + std::to_string(effect.amount));
      break;
  }
  tank.setMorale(effect.morale);
}

void BattleField::shake(float strength) {
  shaking_ = time_.animate(0.35f, [this, strength](float t) {
    const float now = strength * (1 - t);
    const Vec2 moved{now * std::sin(t * 55), now * std::cos(t * 43)};
    ground_->setPosition(t < 1 ? moved : Vec2{});
  });
}
