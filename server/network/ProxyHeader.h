#pragma once

#include <optional>
#include <string>
#include <string_view>

// What a proxy says in front of a connection (PROXY protocol, versions 1 and 2): whose it is.
class ProxyHeader {
 public:
  // Takes the next part. Never ask for more than missing() bytes: what follows is the client's own.
  // False if it is no such header.
  bool add(std::string_view part);
  size_t missing() const { return missing_; }  // 0 once it is complete

  // The client's address as a text; none when the proxy speaks for itself, as its health checks do.
  const std::optional<std::string>& address() const { return address_; }

 private:
  bool readLine();
  bool readBinary();

  std::string text_;
  size_t missing_ = 12;
  std::optional<std::string> address_;
};
