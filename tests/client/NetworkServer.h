#pragma once

#include <atomic>
#include <thread>

#include "TestCertificate.h"
#include "server/network/NetworkDoor.h"
#include "service/RemoteDoor.h"
#include "service/Requests.h"
#include "tests/server/TestServer.h"

// A server on the network that ends and starts again.
class NetworkServer {
 public:
  explicit NetworkServer(std::vector<std::string> proxies = {}, std::filesystem::path pages = {})
      : proxies_(std::move(proxies)), pages_(std::move(pages)) {
    test_.server.reset();
    test_.forMany = true;
    start();
  }
  ~NetworkServer() { stop(); }

  void start() {
    std::atomic<bool> serving = false;
    thread_ = std::thread([&, this] {
      auto server = test_.start();
      NetworkDoor door(*server, {.port = port_,
                                 .certificate = certificate_.certificate(),
                                 .key = certificate_.key(),
                                 .proxies = proxies_,
                                 .pages = pages_});
      port_ = door.port();
      door_ = &door;
      serving = true;
      door.run();
    });
    while (!serving) std::this_thread::yield();
  }
  void stop() {
    door_->stop();
    thread_.join();
  }

  std::unique_ptr<Door> connect(uint16_t port = 0) {
    return openRemoteDoor({.host = "localhost",
                           .port = port ? port : port_,
                           .authority = certificate_.certificate()});
  }
  uint16_t port() const { return port_; }

 private:
  TestServer test_;
  TestCertificate certificate_;
  const std::vector<std::string> proxies_;
  const std::filesystem::path pages_;
  uint16_t port_ = 0;
  NetworkDoor* door_ = nullptr;
  std::thread thread_;
};

// Waits for all answers.
inline void finish(Requests& requests) {
  while (requests.pending()) {
    requests.poll();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
}
