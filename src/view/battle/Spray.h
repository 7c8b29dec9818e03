#pragma once

#include <vector>

#include "engine/Node.h"
#include "engine/Ticker.h"

struct Picture;

// What flies apart: sparks, flames, smoke, splinters. Sizes are scales of the picture, angles
// degrees from the right, counter-clockwise.
struct SprayLook {
  const char* picture = light;
  int count = 10;
  float seconds = 0.6f;             // that each flies
  float apart = 0;                  // between the first and the last
  float angle = 90, spread = 360;   // its way
  float reach = 90, rise = 0;       // how far it flies, and rises or falls meanwhile
  float first = 0.4f, last = 0.1f;  // its size
  Color color = {};
  bool isStreak = false;  // long and thin, along its way

  static constexpr const char* light = "Resources/battle/light.png";
  static constexpr const char* flame = "Resources/battle/flame.png";
  static constexpr const char* smoke = "Resources/battle/smoke.png";
};

// One node and one animation, however many fly. They follow from the time alone.
class Spray : public Node {
 public:
  explicit Spray(const SprayLook& look);

  float seconds() const { return look_.seconds + look_.apart; }
  void show(float seconds) { set(now_, seconds); }  // since it began
  void goOn(Ticker& time);                          // without end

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
};
