#pragma once

#include <functional>
#include <string>

// The way to the server. All doors take exactly the same text.
class Door {
 public:
  enum class State {
    Open,
    Lost,    // it opens again by itself; what was sent and not answered is lost
    Failed,  // for good
  };

  virtual ~Door() = default;
  virtual void send(const std::string& text) = 0;
  // Hands over what has arrived. Called on the main thread, in every frame; a door with news wakes
  // the display.
  virtual State poll(const std::function<void(const std::string& text)>& receive) = 0;
  // Leads to another server from now on. Whenever that is lost, the first one is tried in turn with
  // it: there one learns where to go.
  virtual void moveTo(const std::string& address) { (void)address; }
  // Leads to the first one again.
  virtual void moveHome() {}
  // This server can't help now: tries again in a while.
  virtual void tryLater() {}
  // What the player is told when it has failed.
  virtual std::string failure() const { return {}; }
};
