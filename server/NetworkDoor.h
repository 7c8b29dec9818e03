#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>

class GameServer;

// Lets clients in over WebSocket with TLS.
class NetworkDoor {
 public:
  struct Settings {
    uint16_t port = 0;                       // 0 for any free one
    std::filesystem::path certificate, key;  // PEM
  };
  NetworkDoor(GameServer& server, const Settings& settings);
  ~NetworkDoor();

  uint16_t port() const;
  // Serves until stop() is called, from any thread, or the process is asked to end.
  // Throws StorageError when nothing more can be kept.
  void run();
  void stop();

 private:
  struct Impl;
  std::unique_ptr<Impl> impl_;
};
