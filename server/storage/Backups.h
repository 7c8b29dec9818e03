#pragma once

#include <filesystem>

#include "rules/Time.h"

class Storage;

// A folder with the last copies of a storage. Used on a thread of its own.
class Backups {
 public:
  Backups(const Storage& storage, std::filesystem::path folder);

  Time last() const;  // when one was last made; 0 for never
  // Adds one, and throws the oldest away. Throws StorageError.
  void make(Time now) const;

 private:
  const Storage& storage_;
  std::filesystem::path folder_;
};
