#include "view/battle/Tank.h"

#include <algorithm>
#include <cmath>

#include "engine/Pictures.h"
#include "utils/TankPictures.h"
#include "view/battle/Effects.h"

namespace {

constexpr float kPictureHeight = 46;  // height of the picture's middle above the ground
constexpr float kShadowHeight = 6;
constexpr float kBarsHeight = 104;
constexpr float kBarsWidth = 93;
constexpr float kSteep = 0.15f;    // slope from which a turret turns
constexpr float kTurning = 0.14f;  // seconds
constexpr float kFlash = 0.06f;
constexpr float kReddest = 0.35f;  // when hit: its paint must still be seen

float percentOf(int64_t hp, int64_t full) {
  return full > 0 ? 100 * float(std::max<int64_t>(0, hp)) / float(full) : 0;
}

}  // namespace

Tank::Tank(const Fighter& fighter, Side side, Ticker& time)
    : Node("tank"),
      time_(time),
      side_(side),
      id_(fighter.tank),
      fullHp_(fighter.attributes[AttributeType::Hp]),
      hp_(fullHp_ - fighter.lostHp) {
  shadow_ = &make<Sprite>("Resources/battle/shadow.png");
  shadow_->setPosition({0, kShadowHeight});
  picture_ = &make<Sprite>(tankBattlePicture(fighter.tank));
  picture_->setPosition({0, kPictureHeight});
  picture_->setFlip(side == Side::Attacker, false);  // the pictures look to the left

  bars_ = &make<Node>("bars");
  blood_ = &bars_->make<BattleBloodBar>(side == Side::Defender, percentOf(hp_, fullHp_));
  morale_ = &bars_->make<BattleMoraleBar>(0);
  morale_->setPosition({0, -10});
}

// Its bars are as large as everybody's: a far tank's must be readable on a small phone too.
void Tank::standAt(Vec2 place, float scale) {
  setPosition(place);
  setScale(scale);
  bars_->setScale(Vec2{1.1f, 1.5f} * (1 / scale));
  bars_->setPosition({-kBarsWidth / 2 * bars_->scale().x, kBarsHeight});
}

Vec2 Tank::gun() const {
  const Vec2 mark = picture_->picture()->mark;
  const Size size = picture_->size();
  return {forward() * (size.width / 2 - mark.x), kPictureHeight + size.height / 2 - mark.y};
}

Vec2 Tank::muzzle() const {
  return position() + gun() * scale().y;
}

Vec2 Tank::middle() const {
  return position() + Vec2{0, kPictureHeight} * scale().y;
}

void Tank::rollIn(float seconds) {
  dust(*this, time_, {-forward() * 84, 14});
  moving_ = time_.animate(seconds, [this](float t) {
    const float x = -forward() * 420 * (1 - easeOut(t));
    picture_->setPosition({x, kPictureHeight});
    shadow_->setPosition({x, kShadowHeight});
    bars_->setOpacity(uint8_t(255 * t));
  });
}

void Tank::aimAt(Vec2 target) {
  const Vec2 way = target - middle();
  const float slope = way.y / std::max(1.f, std::fabs(way.x));
  const std::string aimed = tankAimedPicture(id_, slope > 0);
  const std::string picture =
      std::fabs(slope) > kSteep && pictures().has(aimed) ? aimed : tankBattlePicture(id_);
  const Picture* before = picture_->picture();
  if (before->path == picture) return;
  picture_->setPicture(picture);
  auto& earlier = picture_->make<Sprite>(before->path);  // fades out over it
  earlier.setFlip(side_ == Side::Attacker, false);
  earlier.setPosition({picture_->size().width / 2, picture_->size().height / 2});
  earlier.keep(time_.animate(
      kTurning, [&earlier](float t) { earlier.setOpacity(uint8_t(255 * (1 - t))); },
      [&earlier] { earlier.remove(); }));
}

void Tank::fire(bool strongly) {
  muzzleFlash(*this, time_, gun(), side_ == Side::Attacker, strongly ? 1.6f : 1.f);
  const float way = strongly ? 20 : 10;
  moving_ = time_.animate(0.3f, [this, way](float t) {
    picture_->setPosition({-forward() * way * (1 - t) * std::min(1.f, t * 8), kPictureHeight});
  });
}

void Tank::hit(int64_t hp) {
  showHp(hp);
  if (destroyed()) return isWithdrawing_ ? driveAway() : wreck();
  moving_ = time_.animate(0.35f, [this](float t) {
    picture_->setPosition({6 * (1 - t) * std::sin(t * 40), kPictureHeight});
  });
  for (int light = 0; light < 2; ++light) {  // its own, added twice: almost white for a moment
    auto& flash = picture_->make<Sprite>(picture_->picture()->path);
    flash.setShining(true);
    flash.setFlip(side_ == Side::Attacker, false);
    flash.setPosition({picture_->size().width / 2, picture_->size().height / 2});
    flash.keep(time_.animate(
        kFlash, [](float) {}, [&flash] { flash.remove(); }));
  }
  // On its own: a shot fired meanwhile moves the tank, but must not leave it red.
  reddening_ = time_.animate(0.35f, [this](float t) {
    const auto glow = uint8_t(255 * (1 - kReddest * (1 - t)));
    picture_->setColor({255, glow, glow});
  });
}

void Tank::showHp(int64_t hp) {
  hp_ = hp;
  const float now = percentOf(hp, fullHp_), before = blood_->back();
  blood_->follow(now);
  if (before <= now) return;
  following_ = time_.animate(0.7f, [this, before, now](float t) {
    blood_->setBack(now + (before - now) * (1 - easeInOut(std::max(0.f, t * 1.6f - 0.6f))));
  });
}

void Tank::glow() {
  shining_ =
      time_.animate(0.5f, [this](float t) { picture_->setScale(1 + 0.12f * std::sin(t * 3.14f)); });
}

void Tank::wreck() {
  bars_->setVisible(false);
  explode(*this, time_, {0, kPictureHeight}, 1.3f);
  burn(*this, time_, {0, kPictureHeight + 6});
  reddening_.end();
  picture_->setPicture(tankWreckPicture(id_));
  moving_ = time_.animate(0.7f, [this](float t) {
    const auto heat = uint8_t(255 * std::min(1.f, 0.35f + t));  // black in the flash, then burnt
    picture_->setColor({255, heat, heat});
    const float thrown = std::max(0.f, 1 - t * 2.2f) * t * 80;
    picture_->setSkew({-forward() * 3 * t, forward() * 3 * t});
    picture_->setPosition({0, kPictureHeight + thrown - 4 * t});
  });
}

void Tank::driveAway() {
  bars_->setVisible(false);
  picture_->setPicture(tankBattlePicture(id_));
  picture_->setFlip(side_ != Side::Attacker, false);
  dust(*this, time_, {forward() * 84, 14});
  moving_ = time_.animate(2, [this](float t) {
    const float x = -forward() * 900 * t * t;
    picture_->setPosition({x, kPictureHeight});
    shadow_->setPosition({x, kShadowHeight});
  });
}
