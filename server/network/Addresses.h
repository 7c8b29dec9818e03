#pragma once

#include <boost/asio/ip/address.hpp>
#include <set>
#include <string>
#include <vector>

#include "server/Origin.h"

// Turns an IPv4-mapped IPv6 address into IPv4.
boost::asio::ip::address unmapped(const boost::asio::ip::address& address);

// Throws std::runtime_error if one isn't an IP address.
std::set<boost::asio::ip::address> addressesOf(const std::vector<std::string>& texts);

Origin originOf(const boost::asio::ip::address& client);
