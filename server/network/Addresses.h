#pragma once

#include <boost/asio/ip/address.hpp>
#include <set>
#include <string>
#include <vector>

// Turns an IPv4-mapped IPv6 address into IPv4.
boost::asio::ip::address unmapped(const boost::asio::ip::address& address);

// Throws std::runtime_error if one isn't an IP address.
std::set<boost::asio::ip::address> addressesOf(const std::vector<std::string>& texts);

// The key of limits by address. For IPv6 it is the /64 network, since one household has a whole
// one.
std::string networkOf(const boost::asio::ip::address& client);
