#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>

#include "service/Door.h"

struct RemoteSettings {
  std::string host;
  uint16_t port = 8443;
  std::filesystem::path authority;  // PEM file; empty: the device's trusted ones

  // Takes HOST:PORT, or a host alone. Throws if it is neither.
  void setAddress(const std::string& address);
};

// A server elsewhere, over WebSocket with TLS. A lost connection is opened again.
std::unique_ptr<Door> openRemoteDoor(RemoteSettings settings);
