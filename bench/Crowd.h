#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

// Clients on the network, each of which sends its next message when the last one was answered.
struct Crowd {
  struct Times {
    double perSecond = 0;
    double median = 0, most = 0;  // milliseconds; the 99th percentile
  };

  uint16_t port = 0;
  int clients = 0;
  double seconds = 0;
  double pause = 0;                    // after each answer
  std::vector<std::string> greetings;  // sent first; "#" stands for the client's number
  std::string message;                 // "#" stands for the message's number
  std::function<void()> greeted = {};  // from here on times are taken
  int first = 0;                       // the first client's number

  Times run() const;
};

// Sends back whatever comes, over TLS: the least that a server does.
class Echo {
 public:
  Echo(const std::string& certificate, const std::string& key);
  ~Echo();
  uint16_t port() const;

 private:
  struct Impl;
  Impl* impl_;
};
