#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <vector>

class Backups;
class GameServer;

// Serves clients over WebSocket with TLS. Requests are handled on the thread that calls run(); the
// network, password hashing and the disk have threads of their own.
class NetworkDoor {
 public:
  struct Settings {
    uint16_t port = 0;                       // 0 for any free one
    std::filesystem::path certificate, key;  // PEM
    // Addresses of proxies in front of the server, which name the client by the PROXY protocol.
    std::vector<std::string> proxies = {};
    // For a backup each day, and whenever the process gets SIGUSR1.
    const Backups* backups = nullptr;
    std::filesystem::path pages = {};  // the folder from which browsers load the game
    int threads = 0;                   // for the network; 0: by the number of cores
  };
  NetworkDoor(GameServer& server, const Settings& settings);
  ~NetworkDoor();

  uint16_t port() const;
  // Serves until stop() is called, from any thread, or the process gets SIGINT or SIGTERM.
  // Throws StorageError when the database fails.
  void run();
  void stop();

 private:
  struct Impl;
  std::unique_ptr<Impl> impl_;
};
