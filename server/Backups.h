#pragma once

#include <filesystem>

#include "rules/Time.h"

// A folder with the last copies of a storage. Used on a thread of its own.
class Backups {
 public:
  Backups(std::filesystem::path storage, std::filesystem::path folder);

  Time last() const;  // when one was last made; 0 for never
  // Adds one, and throws the oldest away. Throws StorageError.
  void make(Time now) const;

 private:
  std::filesystem::path storage_, folder_;
};
