#pragma once

#include <filesystem>

struct sqlite3;

// The slow work on a storage that serves many, for another thread than the one that plays.
class StorageCare {
 public:
  explicit StorageCare(const std::filesystem::path& file);
  ~StorageCare();
  StorageCare(const StorageCare&) = delete;

  // Moves what the log holds into the database itself.
  void shortenLog();

  // Writes a whole copy, as everything stood at one moment, while the game goes on. It gets its
  // name only once it is complete and sound. Throws StorageError.
  void backUp(const std::filesystem::path& copy);

 private:
  sqlite3* database_ = nullptr;
};
