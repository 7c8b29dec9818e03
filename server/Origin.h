#pragma once

#include <string>

// Where a client comes from.
struct Origin {
  std::string address;
  // Over IPv6 a customer may have many addresses. This is the network around them; else empty.
  std::string around = {};
  std::string region = {};  // the far larger network of a company or a provider

  // Whoever shares this may be a single person.
  const std::string& network() const { return around.empty() ? address : around; }
};

// By an IP address. For IPv6 these are the networks /64 and /56, since a household has one or the
// other, and /48; for IPv4 the region is the network /24.
Origin originOf(const std::string& address);
