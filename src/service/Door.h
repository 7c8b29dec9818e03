#pragma once

#include <functional>
#include <string>

// A connection to the server. All implementations carry exactly the same text.
class Door {
 public:
  enum class State {
    Open,
    Lost,    // reconnects by itself; messages sent and not answered are lost
    Failed,  // won't reconnect
  };

  virtual ~Door() = default;
  virtual void send(const std::string& text) = 0;
  // Delivers what has arrived. Called on the main thread in every frame; new messages wake the
  // display.
  virtual State poll(const std::function<void(const std::string& text)>& receive) = 0;
  // Switches to another server. If that one can't be reached, the first server is tried in turn
  // with it, since it knows the current address.
  virtual void moveTo(const std::string& address) { (void)address; }
  // Returns to the first server.
  virtual void moveHome() {}
  // Reconnects after a while, because this server can't serve the client now.
  virtual void tryLater() {}
  // Message for the player in the state `Failed`.
  virtual std::string failure() const { return {}; }
};
