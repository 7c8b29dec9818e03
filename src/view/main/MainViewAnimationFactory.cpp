#include "view/main/MainViewAnimationFactory.h"

#include <algorithm>

#include "engine/Sprite.h"
#include "engine/Ticker.h"
#include "model/GarageModel.h"
#include "utils/TankPictures.h"

namespace {

constexpr float kPause = 16;  // seconds between two patrols

// The road from beyond the eastern edge to the square, in the container's space.
constexpr Vec2 kEdge{760, 354}, kBend{215, 182}, kSquare{62, 97};
constexpr float kDrive = 11, kHalt = 2, kPatrol = 2 * kDrive + kHalt;
constexpr float kBendAt = 0.78f;  // the share of the way that lies before the bend
constexpr float kSize = 0.3f;

Vec2 onRoad(float way) {
  return way < kBendAt ? kEdge + (kBend - kEdge) * (way / kBendAt)
                       : kBend + (kSquare - kBend) * ((way - kBendAt) / (1 - kBendAt));
}

}  // namespace

MainViewAnimationFactory::MainViewAnimationFactory(Node& container)
    : container_(container), timetable_(ticker().every(kPause, [this] { patrol(); })) {}

void MainViewAnimationFactory::patrol() {
  const auto tanks = fieldedTanks();
  if (tanks.empty() || !container_.shown() || !container_.children().empty()) return;
  Sprite& tank = container_.make<Sprite>(tankBattlePicture(tanks[patrols_++ % tanks.size()]));
  tank.setScale(kSize);
  tank.keep(ticker().everyFrame([&tank, time = 0.f](float seconds) mutable {
    time += seconds;
    if (time >= kPatrol) return tank.remove();
    const bool leaves = time > kDrive + kHalt;
    const float way = leaves ? (kPatrol - time) / kDrive : std::min(1.f, time / kDrive);
    tank.setFlip(leaves, false);  // tanks are drawn looking to the left
    tank.setPosition(onRoad(way));
  }));
}
