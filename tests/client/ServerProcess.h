#pragma once

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <boost/asio/ip/tcp.hpp>
#include <csignal>
#include <map>
#include <string>
#include <vector>

#include "TestCertificate.h"
#include "service/RemoteDoor.h"

// A server as a process of its own, which a test may kill and start again. It is this very program,
// told to run nothing but the test "DISABLED_Serve".
class ServerProcess {
 public:
  ServerProcess(const TestCertificate& certificate, const std::string& storage,
                const std::string& districts = "")
      : certificate_(certificate), port_(freePort()) {
    settings_ = {{"SERVER_STORAGE", storage},
                 {"SERVER_DISTRICTS", districts},
                 {"SERVER_PORT", std::to_string(port_)},
                 {"SERVER_CERTIFICATE", certificate.certificate()},
                 {"SERVER_KEY", certificate.key()}};
    start();
  }
  ~ServerProcess() { kill(); }
  ServerProcess(const ServerProcess&) = delete;

  void start() {
    std::vector<std::string> variables;
    for (const auto& [name, value] : settings_) variables.push_back(name + '=' + value);
    std::string words[] = {"/proc/self/exe", "--gtest_also_run_disabled_tests", "--gtest_brief=1",
                           "--gtest_filter=ServerProcess.DISABLED_Serve"};
    const auto pointers = [](auto& texts) {
      std::vector<char*> pointers;
      for (std::string& text : texts) pointers.push_back(text.data());
      pointers.push_back(nullptr);
      return pointers;
    };
    if (posix_spawn(&process_, words[0].c_str(), nullptr, nullptr, pointers(words).data(),
                    pointers(variables).data()) != 0) {
      throw std::runtime_error("the server doesn't start");
    }
  }
  void kill() {
    if (process_ == 0) return;
    ::kill(process_, SIGKILL);
    waitpid(process_, nullptr, 0);
    process_ = 0;
  }

  std::unique_ptr<Door> connect() const {
    return openRemoteDoor(
        {.host = "localhost", .port = port_, .authority = certificate_.certificate()});
  }

 private:
  // Below those that connections get: one could take it while the server is down.
  static uint16_t freePort() {
    boost::asio::io_context io;
    for (static int port = 10000 + getpid() % 20000;;) {
      boost::asio::ip::tcp::acceptor acceptor(io, boost::asio::ip::tcp::v4());
      boost::system::error_code taken;
      const auto next = static_cast<uint16_t>(port++);
      acceptor.bind({boost::asio::ip::tcp::v4(), next}, taken);
      if (!taken) return next;
    }
  }

  const TestCertificate& certificate_;
  const uint16_t port_;
  std::map<std::string, std::string> settings_;
  pid_t process_ = 0;
};
