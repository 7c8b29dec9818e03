#pragma once

#include <filesystem>
#include <memory>
#include <optional>

#include "rules/Time.h"
#include "service/Door.h"

class Tables;

struct EmbeddedSettings {
  std::filesystem::path storage;
  std::function<Time()> clock;
  std::optional<uint64_t> seed = {};  // fixed seed, for tests
};

// A server within the game, for one player and without a network. Throws if its storage can't be
// used.
std::unique_ptr<Door> openEmbeddedDoor(const Tables& tables, EmbeddedSettings settings);
