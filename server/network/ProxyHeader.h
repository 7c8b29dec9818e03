#pragma once

#include <optional>
#include <string>
#include <string_view>

// The header of the PROXY protocol (versions 1 and 2), by which a proxy names the client whose
// connection it forwards.
class ProxyHeader {
 public:
  // Takes the next bytes. Never read more than missing() from the socket: the client's own bytes
  // follow. Returns false if this is no such header.
  bool add(std::string_view part);
  size_t missing() const { return missing_; }  // 0 once it is complete
  // Whether one is the next that this socket will read.
  static bool begins(int socket);

  // The client's IP address; none for the proxy's own connections, such as health checks.
  const std::optional<std::string>& address() const { return address_; }

 private:
  bool readLine();
  bool readBinary();

  std::string text_;
  size_t missing_ = 12;
  std::optional<std::string> address_;
};
