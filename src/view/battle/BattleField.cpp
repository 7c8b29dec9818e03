#include "view/battle/BattleField.h"

#include <algorithm>

#include "engine/Display.h"
#include "manager/Game.h"
#include "rules/battle/FightRecord.h"
#include "rules/battle/Skill.h"
#include "utils/NumberText.h"
#include "utils/VxPlaySound.h"
#include "view/battle/CompatSkillView.h"
#include "view/battle/SkillEffects.h"
#include "view/battle/WhiteTank.h"
#include "view/common/Air.h"
#include "widget/SceneTransition.h"

namespace {

constexpr Size kField{960, 640};
constexpr Vec2 kBossBack{80, -20};  // it needs room
constexpr float kBossSize = 1.55f;
constexpr float kAiming = 0.12f;  // seconds before a shot
constexpr float kBreath = 0.25f;  // for the last hit, before a skill's name covers it
constexpr float kAftermath = 2;   // seconds until explosions are over and the beaten have left

// Where a place's tank stands. The lines of both sides face each other across the middle; what is
// further up is further away, and smaller.
struct Stand {
  Vec2 position;
  float scale;
};
Stand standOf(size_t place, float apart) {
  constexpr float heights[] = {346, 208, 60}, scales[] = {0.9f, 1.02f, 1.15f};
  const size_t slot = place % formationSlots, row = slot % 3;
  const bool isFront = slot < 3, isAttacker = place < formationSlots;
  const float fromMiddle = (isFront ? 134.f : 322.f) + 22 * float(row);
  const float x = kField.width / 2 + (isAttacker ? -fromMiddle : fromMiddle) * apart;
  return {{x, heights[row]}, scales[row] * (0.6f + 0.4f * apart)};
}

// What a skill takes from a tank that it strikes, besides hit points.
std::string weakeningText(const Skill& skill) {
  if (skill.effect == SkillEffect::BreakArmour)
    return "防御-" + std::to_string(skill.amount / 10) + "%";
  return skill.effect == SkillEffect::Frighten ? "士气-" + std::to_string(skill.amount) : "";
}

}  // namespace

BattleField::BattleField(const FightRecord& fight, const BattleReport& report, Node& map)
    : Node("BattleField"), fight_(fight), report_(report), map_(map) {
  setSize(kField);
  ground_ = &make<Node>("ground");
  air_ = &make<Node>("air");
  for (size_t place = 0; place < tanks_.size(); ++place) {
    const Side side = place < formationSlots ? Side::Attacker : Side::Defender;
    const FightSide& from = side == Side::Attacker ? fight.attacker : fight.defender;
    const auto& fighter = from.formation[place % formationSlots];
    if (!fighter || fighter->lostHp >= fighter->attributes[AttributeType::Hp]) continue;
    auto& tank = ground_->make<Tank>(*fighter, side, time_);
    tank.setZ(int(2 * (place % 3) + (place % formationSlots < 3)));  // the front line in front
    tank.setMorale(startMorale(*fighter));
    if (side == Side::Defender && withdraws(fight, *fighter)) tank.setWithdrawing();
    tanks_[place] = &tank;
  }
  fit(kField.width);
  letDustDrift(map);
}

void BattleField::fit(float width) {
  const float apart = std::clamp(width / kField.width, 1.f, 1.28f);
  for (size_t place = 0; place < tanks_.size(); ++place) {
    Stand stand = standOf(place, apart);
    if (isAgainstBoss(fight_) && place >= formationSlots) {
      stand.position = stand.position + kBossBack;
      stand.scale *= kBossSize;
    }
    if (tanks_[place]) tanks_[place]->standAt(stand.position, stand.scale);
  }
}

void BattleField::after(float seconds, std::function<void()> then) {
  step_ = time_.after(seconds, std::move(then));
}

void BattleField::play(std::function<void()> finished) {
  finished_ = std::move(finished);
  frame_ = ticker().everyFrame([this](float seconds) {
    if (!sceneIsHidden()) time_.advance(seconds * speed_ * pace_);
  });
  for (Tank* tank : tanks_) {
    if (tank) tank->rollIn(0.9f);
  }
  after(1.2f, [this] { next(); });
}

void BattleField::showEnd() {
  step_.end();
  time_.advance(kAftermath);  // shells on their way strike first
  roundBegins(report_.rounds);
  for (const BattleReport::Action& action : report_.actions) {  // the last word on each counts
    for (size_t i = action.firstEffect; i < action.endEffect; ++i) {
      tanks_[report_.effects[i].place]->setMorale(report_.effects[i].morale);
    }
    tanks_[action.place]->setMorale(action.morale);
  }
  for (size_t place = 0; place < tanks_.size(); ++place) {
    Tank* tank = tanks_[place];
    if (!tank || tank->destroyed()) continue;
    if (report_.hp[place] > 0)
      tank->showHp(report_.hp[place]);
    else
      tank->hit(0);
  }
  time_.advance(kAftermath);
}

void BattleField::stop() {
  frame_.end();
  air_->removeChildren();  // a number in its flight would hang there
}

void BattleField::next() {
  if (action_ == report_.actions.size()) {
    return after(farewell_ * pace_, [this] {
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
      return after(kAiming, [this, &action, tank] {  // a shell may still be on its way to it
        strike(action, action.firstEffect, action.endEffect, nullptr);
        showDisabled(*air_, time_, tank->middle());
        floatText(*air_, time_, tank->middle(), FloatingText::Miss, "瘫痪");
        after(0.35f, [this] { next(); });
      });
    case BattleReport::Move::Release:
      return after(kBreath, [this, &action] {
        aim(action);
        release(action);
      });
    case BattleReport::Move::Shot:
      aim(action);
      return after(kAiming, [this, &action] { fire(action); });
  }
}

// At the first enemy that it fires at.
void BattleField::aim(const BattleReport::Action& action) {
  for (size_t i = action.firstEffect; i < action.endEffect; ++i) {
    const size_t place = report_.effects[i].place;
    if ((place < formationSlots) == (action.place < formationSlots) || !tanks_[place]) continue;
    return tanks_[action.place]->aimAt(tanks_[place]->middle());
  }
}

// Where a shell that misses a tank strikes the ground.
Vec2 BattleField::behind(size_t place) const {
  const Tank& tank = *tanks_[place];
  return tank.position() + Vec2{place < formationSlots ? -96.f : 96.f, 6} * tank.scale().y;
}

const Fighter& BattleField::fighterAt(size_t place) const {
  const FightSide& side = place < formationSlots ? fight_.attacker : fight_.defender;
  return *side.formation[place % formationSlots];
}

void BattleField::release(const BattleReport::Action& action) {
  tanks_[action.place]->glow();
  spotlight(action);
  air_->make<CompatSkillView>(fighterAt(action.place),
                              action.place < formationSlots ? Side::Attacker : Side::Defender,
                              time_);
  after(0.75f, [this, &action] { fire(action); });
}

// Darkens all but the shooter and those that its skill is for.
void BattleField::spotlight(const BattleReport::Action& action) {
  std::array<bool, BattleReport::places> isLit{};
  isLit[action.place] = true;
  for (size_t i = action.firstEffect; i < action.endEffect; ++i) {
    isLit[report_.effects[i].place] = true;
  }
  spotlight_ = time_.animate(1.6f, [this, isLit](float t) {
    const float dark = std::min({1.f, 8 * t, 8 * (1 - t)});
    const auto left = uint8_t(255 - 140 * dark);
    map_.setColor({left, left, left});
    for (size_t place = 0; place < tanks_.size(); ++place) {
      if (tanks_[place] && !isLit[place]) tanks_[place]->setColor({left, left, left});
    }
  });
}

void BattleField::fire(const BattleReport::Action& action) {
  const bool strongly = action.move == BattleReport::Move::Release;
  Tank& shooter = *tanks_[action.place];
  shooter.fire(strongly);
  playSound(SoundType::Gun);
  const Fighter& fighter = fighterAt(action.place);
  const Skill& skill =
      tables().of<Skill>().at(strongly ? fighter.compatSkill : fighter.commonSkill);
  const Skill* released = strongly ? &skill : nullptr;
  size_t end = action.firstEffect;
  const auto goToShell = [&] {  // past repairs and morale
    while (end < action.endEffect && report_.effects[end].change > BattleReport::Change::Critical)
      ++end;
  };
  goToShell();
  strike(action, action.firstEffect, end, nullptr);
  for (int shells = 0; end < action.endEffect; ++shells) {
    const size_t first = end++;
    goToShell();  // what comes of a hit is seen with it
    const BattleReport::Effect& effect = report_.effects[first];
    const bool isMiss = effect.change == BattleReport::Change::Miss;
    const Vec2 to = isMiss ? behind(effect.place) : tanks_[effect.place]->middle();
    shootAs(skill.target, strongly, *air_, time_, shooter.muzzle(), to, shells,
            [=, this, &action] { strike(action, first, end, released); });
  }
  after(strongly ? 0.85f : 0.55f - kAiming, [this] { next(); });
}

// What befalls tanks at the same moment of a turn; the one whose turn it is may be among them.
void BattleField::strike(const BattleReport::Action& action, size_t first, size_t end,
                         const Skill* released) {
  for (; first < end; ++first) strike(report_.effects[first], released);
  tanks_[action.place]->setMorale(action.morale);
}

// By a shell, or by the skill that was released.
void BattleField::strike(const BattleReport::Effect& effect, const Skill* released) {
  Tank& tank = *tanks_[effect.place];
  const Vec2 at = tank.middle() + Vec2{0, 24};
  const std::string amount = shortNumber(effect.amount);
  using Change = BattleReport::Change;
  switch (effect.change) {
    case Change::Miss:
      floatText(*air_, time_, at, FloatingText::Miss, "闪避");
      strikeGround(*ground_, time_, behind(effect.place), tank.scale().y);
      break;
    case Change::Hit:
    case Change::Critical: {
      const bool isCritical = effect.change == Change::Critical;
      explode(*air_, time_, tank.middle(), (released ? 1.3f : 0.85f) * tank.scale().y);
      if (released) {
        landAs(released->effect, *air_, time_, tank.middle(), effect.place >= formationSlots,
               tank.scale().y);
      }
      scorch(*ground_, time_, tank.position(), tank.scale().y);
      if (isCritical || released) shake(isCritical && released ? 12 : 7);
      if (effect.amount == 1 && effect.hp > 0)  // the least that there is
        floatText(*air_, time_, at, FloatingText::Miss, "未击穿");
      else
        floatText(*air_, time_, at, isCritical ? FloatingText::Critical : FloatingText::Damage,
                  (isCritical ? "暴击-" : "-") + amount);
      if (released && effect.hp > 0) {
        const std::string weakened = weakeningText(*released);
        if (!weakened.empty()) floatText(*air_, time_, at, FloatingText::Morale, weakened);
      }
      tank.hit(effect.hp);
      playSound(tank.destroyed() ? SoundType::Explosion : SoundType::Hit);
      if (tank.destroyed() && tank.isWithdrawing()) {
        farewell_ = 2;  // it is seen off
      } else if (tank.destroyed() && action_ == report_.actions.size()) {
        if (pace_ == 1) closeIn(tank);
        pace_ = 0.5f;
      }
      break;
    }
    case Change::Repair:
      showRepair(*air_, time_, tank.middle());
      floatText(*air_, time_, at, FloatingText::Repair, "+" + amount);
      tank.showHp(effect.hp);
      break;
    case Change::Morale:
      showMorale(*air_, time_, tank.middle(), effect.amount > 0);
      floatText(*air_, time_, at, FloatingText::Morale,
                (effect.amount < 0 ? "士气" : "士气+") + std::to_string(effect.amount));
      break;
  }
  tank.setMorale(effect.morale);
}

// Comes nearer to where the last shot struck, with the ground below, as far as this tank and those
// that still stand keep their room on the screen.
void BattleField::closeIn(const Tank& struck) {
  const float screen = Display::get().screen().width;
  const Rect at = struck.outline();
  float left = at.x, right = at.x + at.width;
  for (const Tank* tank : tanks_) {
    if (!tank || tank->destroyed()) continue;
    const Rect box = tank->outline();
    left = std::min(left, box.x);
    right = std::max(right, box.x + box.width);
  }
  const float nearest = std::min(1.14f, screen / (right - left)), more = nearest - 1;
  if (more <= 0) return;
  // Beyond the screen's edge, the ground would no longer cover it.
  const float x = std::clamp(std::max(std::min(at.x + at.width / 2, left * nearest / more),
                                      (right * nearest - screen) / more),
                             0.f, screen);
  const Rect field = bounds();
  const Vec2 corner = position(), middle = map_.position(),
             there = corner + Vec2{(x - field.x) * kField.width / field.width, struck.middle().y};
  closing_ = time_.animate(0.7f, [=, this, size = map_.scale()](float t) {
    const float near = 1 + more * easeOut(t);
    setScale(near);
    setPosition(there + (corner - there) * near);
    map_.setScale(size * near);
    map_.setPosition(there + (middle - there) * near);
  });
}

void BattleField::shake(float strength) {
  shaking_ = time_.animate(0.35f, [this, strength](float t) {
    const float now = strength * (1 - t);
    const Vec2 moved{now * std::sin(t * 55), now * std::cos(t * 43)};
    ground_->setPosition(t < 1 ? moved : Vec2{});
  });
}
