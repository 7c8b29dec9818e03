#pragma once

#include <chrono>

#include "service/RemoteDoor.h"

// Which address a client tries next, and after which pause. If it was led to another server, that
// one and the first are tried in turn.
class Route {
 public:
  using Pause = std::chrono::milliseconds;
  explicit Route(RemoteSettings home);

  const RemoteSettings& goal() const { return atHome_ ? home_ : place_; }

  bool leadTo(const std::string& address);  // false if it is none
  void leadHome();

  void arrived() { pause_ = firstPause; }
  void slowDown() { pause_ = std::max(pause_, laterPause); }
  // Turns to the other address. Gives how long to wait before.
  Pause turn();

 private:
  static constexpr Pause firstPause{250}, laterPause{2000}, longestPause{15'000};

  const RemoteSettings home_;
  RemoteSettings place_;
  bool atHome_ = true;
  Pause pause_ = firstPause;
};
