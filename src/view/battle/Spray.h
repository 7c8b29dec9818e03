#pragma once

#include <vector>

#include "engine/Node.h"
#include "engine/Ticker.h"

struct Picture;

// A burst of particles: sparks, flames, smoke, splinters. Sizes are scales of the picture; angles
// are degrees, counter-clockwise from the right.
struct SprayLook {
  const char* picture = light;
  int count = 10;
  float seconds = 0.6f;             // flight time of one particle
  float apart = 0;                  // time between the first particle and the last
  float angle = 90, spread = 360;   // mean direction, and the range around it
  float reach = 90, rise = 0;       // distance, and height gained meanwhile
  float first = 0.4f, last = 0.1f;  // size at the start and at the end
  Color color = {};
  bool isStreak = false;  // stretched along its direction

  static constexpr const char* light = "Resources/battle/light.png";
  static constexpr const char* flame = "Resources/battle/flame.png";
  static constexpr const char* smoke = "Resources/battle/smoke.png";
  static constexpr const char* dust = "Resources/common/particle/dust.png";
};

// One node and one animation for all particles: their positions are a function of the time.
class Spray : public Node {
 public:
  explicit Spray(const SprayLook& look);

  float seconds() const { return look_.seconds + look_.apart; }
  void show(float seconds) { set(now_, seconds); }  // time since the start
  void goOn(Ticker& time);                          // repeats forever
  void blow(float seconds);                         // repeats for so long; it comes and goes softly

 protected:
  void drawSelf(Canvas& canvas, const Transform& transform, Color tint) override;

 private:
  struct Flight {
    Vec2 along;
    float reach;
  };

  SprayLook look_;
  std::vector<Flight> flights_;
  const Picture& picture_;
  float now_ = 0;
  bool isEndless_ = false;
  Subscription blowing_;
  float left_ = 0;  // seconds for which it blows
};
