#include "server/network/ProxyHeader.h"

#include <arpa/inet.h>
#include <sys/socket.h>

#include <array>
#include <sstream>

namespace {

constexpr std::string_view signature("\r\n\r\n\0\r\nQUIT\n", 12);
constexpr size_t binaryHead = 16;
constexpr size_t longestLine = 107;
constexpr size_t longestBinary = 2048;

}  // namespace

bool ProxyHeader::begins(int socket) {
  std::array<char, 5> start{};
  recv(socket, start.data(), start.size(), MSG_PEEK | MSG_DONTWAIT);
  const std::string_view text(start.data(), start.size());
  return text == "PROXY" || signature.starts_with(text);
}

bool ProxyHeader::add(std::string_view part) {
  text_ += part;
  missing_ -= part.size();
  if (missing_) return true;
  return text_.starts_with(signature) ? readBinary() : readLine();
}

// "PROXY TCP4 192.0.2.1 192.0.2.9 50000 8443\r\n"
bool ProxyHeader::readLine() {
  if (!text_.starts_with("PROXY ") || text_.size() > longestLine) return false;
  if (!text_.ends_with("\r\n")) {
    missing_ = 1;
    return true;
  }
  std::istringstream words(text_);
  std::string word, kind, client;
  words >> word >> kind >> client;
  if (kind == "UNKNOWN") return true;
  std::array<unsigned char, 16> bytes{};
  const int family = kind == "TCP4" ? AF_INET : AF_INET6;
  if ((kind != "TCP4" && kind != "TCP6") || inet_pton(family, client.c_str(), bytes.data()) != 1) {
    return false;
  }
  address_ = client;
  return true;
}

bool ProxyHeader::readBinary() {
  const auto byte = [this](size_t place) { return static_cast<unsigned char>(text_[place]); };
  if (text_.size() < binaryHead) {
    missing_ = binaryHead - text_.size();
    return true;
  }
  const size_t length = byte(14) * 256u + byte(15);
  if (byte(12) >> 4 != 2 || length > longestBinary) return false;
  if (text_.size() < binaryHead + length) {
    missing_ = binaryHead + length - text_.size();
    return true;
  }
  const int command = byte(12) & 15, family = byte(13) >> 4;
  if (command == 0) return true;
  if (command != 1) return false;
  if (family != 1 && family != 2) return true;  // neither IPv4 nor IPv6
  if (length < (family == 1 ? 12u : 36u)) return false;
  std::array<char, INET6_ADDRSTRLEN> client{};
  inet_ntop(family == 1 ? AF_INET : AF_INET6, text_.data() + binaryHead, client.data(),
            client.size());
  address_ = client.data();
  return true;
}
