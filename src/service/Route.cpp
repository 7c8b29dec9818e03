#include "service/Route.h"

#include <stdexcept>
#include <utility>

Route::Route(RemoteSettings home) : home_(std::move(home)), place_(home_) {}

bool Route::leadTo(const std::string& address) {
  RemoteSettings place = home_;
  try {
    place.setAddress(address);
  } catch (const std::runtime_error&) {
    return false;
  }
  place_ = std::move(place);
  atHome_ = false;
  pause_ = firstPause;
  return true;
}

void Route::leadHome() {
  place_ = home_;
  atHome_ = true;
  pause_ = firstPause;
}

Route::Pause Route::turn() {
  atHome_ = !atHome_;
  return std::exchange(pause_, std::min(pause_ * 2, longestPause));
}
