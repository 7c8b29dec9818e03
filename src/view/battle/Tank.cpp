#include "view/battle/Tank.h"

#include <algorithm>

#include "utils/TankPictures.h"
#include "view/battle/Effects.h"

namespace {

constexpr float kPictureHeight = 46;  // of the picture's middle above the ground
constexpr float kShadowHeight = 6;
constexpr float kBarsHeight = 104;
constexpr float kBarsWidth = 93;

float percentOf(int64_t hp, int64_t full) {
  return full > 0 ? 100 * float(std::max<int64_t>(0, hp)) / float(full) : 0;
}

}  // namespace

Tank::Tank(const Fighter& fighter, Side side, Ticker& time)
    : Node("tank"),
      time_(time),
      side_(side),
      fullHp_(fighter.attributes[AttributeType::Hp]),
      hp_(fullHp_ - fighter.lostHp) {
  shadow_ = &make<Sprite>("Resources/battle/shadow.png");
  shadow_->setPosition({0, kShadowHeight});
  picture_ = &make<Sprite>(tankBattlePicture(fighter.tank));
  picture_->setPosition({0, kPictureHeight});
  picture_->setFlip(side == Side::Attacker, false);  // the pictures look to the left

  bars_ = &make<Node>("bars");
  bars_->setPosition({-kBarsWidth / 2, kBarsHeight});
  blood_ = &bars_->make<BattleBloodBar>(side == Side::Defender, percentOf(hp_, fullHp_));
  morale_ = &bars_->make<BattleMoraleBar>(0);
  morale_->setPosition({0, -10});
}

Vec2 Tank::muzzle() const {
  return position() + Vec2{forward() * 84, kPictureHeight + 18} * scale().y;
}

Vec2 Tank::middle() const {
  return position() + Vec2{0, kPictureHeight} * scale().y;
}

void Tank::rollIn(float seconds) {
  moving_ = time_.animate(seconds, [this](float t) {
    const float x = -forward() * 420 * (1 - easeOut(t));
    picture_->setPosition({x, kPictureHeight});
    shadow_->setPosition({x, kShadowHeight});
    bars_->setOpacity(uint8_t(255 * t));
  });
}

void Tank::recoil(bool strongly) {
  const float way = strongly ? 20 : 10;
  moving_ = time_.animate(0.3f, [this, way](float t) {
    picture_->setPosition({-forward() * way * (1 - t) * std::min(1.f, t * 8), kPictureHeight});
  });
}

void Tank::hit(int64_t hp) {
  showHp(hp);
  if (destroyed()) return wreck();
  moving_ = time_.animate(0.35f, [this](float t) {
    picture_->setPosition({6 * (1 - t) * std::sin(t * 40), kPictureHeight});
  });
  // On its own: a shot fired meanwhile moves the tank, but must not leave it red.
  reddening_ = time_.animate(0.35f, [this](float t) {
    const auto glow = uint8_t(255 - 130 * (1 - t));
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
  smoke(*this, time_, {0, kPictureHeight + 16});
  reddening_.end();
  moving_ = time_.animate(0.8f, [this](float t) {
    const auto dark = uint8_t(255 - 190 * t);
    picture_->setColor({dark, dark, dark});
    picture_->setSkew({-forward() * 5 * t, forward() * 4 * t});
    picture_->setPosition({0, kPictureHeight - 6 * t});
  });
}
