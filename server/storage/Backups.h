#pragma once

#include <filesystem>

#include "rules/Time.h"

class Storage;

// Keeps the last seven backups of the database in a folder. Used on a thread of its own.
class Backups {
 public:
  Backups(const Storage& storage, std::filesystem::path folder);

  // What a process that was killed has left of a backup.
  static void removeUnfinished(const std::filesystem::path& folder);

  Time last() const;  // the time of the last backup; 0 without any
  // Makes a backup and deletes the oldest. Throws StorageError.
  void make(Time now) const;

 private:
  const Storage& storage_;
  std::filesystem::path folder_;
};
