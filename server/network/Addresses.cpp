#include "server/network/Addresses.h"

#include <stdexcept>

namespace ip = boost::asio::ip;

ip::address unmapped(const ip::address& address) {
  if (address.is_v4() || !address.to_v6().is_v4_mapped()) return address;
  return ip::make_address_v4(ip::v4_mapped, address.to_v6());
}

std::set<ip::address> addressesOf(const std::vector<std::string>& texts) {
  std::set<ip::address> addresses;
  for (const std::string& text : texts) {
    boost::system::error_code wrong;
    addresses.insert(unmapped(ip::make_address(text, wrong)));
    if (wrong) throw std::runtime_error("not an IP address: " + text);
  }
  return addresses;
}

Origin originOf(const ip::address& client) {
  return originOf(unmapped(client).to_string());
}
