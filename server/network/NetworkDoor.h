#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <vector>

class GameServer;

// Lets clients in over WebSocket with TLS. The game is played on the thread that calls run(); the
// network, passwords and the disk have their own.
class NetworkDoor {
 public:
  struct Settings {
    uint16_t port = 0;                       // 0 for any free one
    std::filesystem::path certificate, key;  // PEM
    // Addresses of proxies in front of the server, which say whom they bring (PROXY protocol).
    std::vector<std::string> proxies = {};
    // Where a copy of the storage is put each day, and whenever the process gets the signal USR1.
    std::filesystem::path backups = {};
    std::filesystem::path pages = {};  // what browsers load the game from
    int threads = 0;                   // for the network; 0 to go by the machine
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
