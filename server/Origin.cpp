#include "server/Origin.h"

#include <arpa/inet.h>

#include <algorithm>
#include <array>

Origin originOf(const std::string& address) {
  std::array<unsigned char, 16> bytes;
  if (inet_pton(AF_INET6, address.c_str(), bytes.data()) != 1) {
    return {.address = address, .region = address.substr(0, address.rfind('.') + 1)};
  }
  const auto network = [&](int size) {
    std::fill(bytes.begin() + size, bytes.end(), 0);
    std::array<char, INET6_ADDRSTRLEN> text;
    return std::string(inet_ntop(AF_INET6, bytes.data(), text.data(), text.size()));
  };
  std::string own = network(8), around = network(7) + "/56";
  return {std::move(own), std::move(around), network(6)};
}
