#pragma once

#include <filesystem>

#include "rules/Time.h"

class Storage;

// Keeps the last seven backups of a storage in a folder, where it touches no other file.
class Backups {
 public:
  // Takes the folder for this process alone, and removes what one that was killed has left of a
  // backup. Needed before the storage is opened, which takes room.
  Backups(std::filesystem::path folder, const std::filesystem::path& storage);
  ~Backups();
  Backups(const Backups&) = delete;

  Time last() const;  // the time of the last backup; 0 without any
  // Makes a backup and deletes the oldest. Throws StorageError. Any thread may call it.
  void make(const Storage& storage, Time now) const;

 private:
  std::filesystem::path folder_;
  int lock_ = -1;
};
