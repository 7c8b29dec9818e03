#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <stdexcept>

#include "rules/Time.h"
#include "service/Door.h"

class Tables;

struct EmbeddedSettings {
  std::filesystem::path storage;
  std::function<Time()> clock;
  std::optional<uint64_t> seed = {};  // fixed seed, for tests
};

// The storage can't be used. In the player's words.
struct UnusableStorage : std::runtime_error {
  // A damaged one can be set aside: a new one takes its place then.
  explicit UnusableStorage(
      const std::string& why, std::function<void()> setAside = [] {})
      : runtime_error(why), setAside(std::move(setAside)) {}
  std::function<void()> setAside;
};

// A server within the game, for one player and without a network. Throws UnusableStorage.
std::unique_ptr<Door> openEmbeddedDoor(const Tables& tables, EmbeddedSettings settings);
