#pragma once

#include <filesystem>

struct sqlite3;

// Slow work on a database in use, over a connection of its own, so that another thread can do it
// beside the requests.
class SqliteMaintenance {
 public:
  explicit SqliteMaintenance(const std::filesystem::path& file);
  ~SqliteMaintenance();
  SqliteMaintenance(const SqliteMaintenance&) = delete;

  // Copies SQLite's write-ahead log into the database file.
  void checkpoint();

  // Writes a consistent copy. It gets its name only once it is complete and has passed SQLite's
  // check. Throws StorageError.
  void backUp(const std::filesystem::path& copy);

 private:
  void write(const std::filesystem::path& part);
  void copyTo(sqlite3* target, const std::filesystem::path& part);
  sqlite3* database_ = nullptr;
};
