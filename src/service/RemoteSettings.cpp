#include <charconv>
#include <stdexcept>

#include "service/RemoteDoor.h"

void RemoteSettings::setAddress(const std::string& address) {
  const size_t colon = address.rfind(':');
  host = address.substr(0, colon);
  if (colon == std::string::npos) return;
  const char* end = address.data() + address.size();
  const auto read = std::from_chars(address.data() + colon + 1, end, port);
  if (read.ec != std::errc{} || read.ptr != end) {
    throw std::runtime_error("The server is named as HOST:PORT, not " + address);
  }
}
