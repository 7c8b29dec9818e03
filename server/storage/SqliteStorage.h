#pragma once

#include <atomic>
#include <map>

#include "server/storage/SqliteMaintenance.h"
#include "server/storage/Storage.h"

struct sqlite3;
struct sqlite3_stmt;

struct SqliteError : StorageError {
  SqliteError(const std::string& why, int code) : StorageError(why), code(code) {}
  int code;  // SQLite's own, such as SQLITE_FULL
};

// An SQLite file, used by one process.
//
// For many players, a request is a savepoint within a transaction that commitGroup() commits, and
// flush() syncs SQLite's own write-ahead log.
class SqliteStorage final : public Storage {
 public:
  explicit SqliteStorage(const std::filesystem::path& file, bool forMany = false);
  ~SqliteStorage() override;
  SqliteStorage(const SqliteStorage&) = delete;

  void read(const char* sql, Values values,
            const std::function<void(const Row&)>& each) const override;
  void write(const char* sql, Values values) override;
  int64_t add(const char* sql, Values values) override;
  int64_t nextId(const char* table) override;
  int64_t changed() const override;
  bool hasUncommitted() const override { return writing_; }
  void commit() override;
  void rollback() noexcept override;
  void commitGroup() override;
  void flush() override;
  // Only acts once SQLite's log has grown long.
  void checkpoint() override;
  void backUp(const std::filesystem::path& copy) const override;

 private:
  sqlite3_stmt* prepare(const char* sql, Values values) const;
  void lockFile();
  void close() noexcept;
  void run(const char* sql) const;
  [[noreturn]] void fail(const char* doing) const;
  void createTables();
  void restartLog();

  const std::filesystem::path file_;
  const bool forMany_;
  int lock_ = -1, log_ = -1;
  sqlite3* database_ = nullptr;
  mutable std::map<const char*, sqlite3_stmt*> statements_;
  std::unique_ptr<SqliteMaintenance> maintenance_;
  bool writing_ = false;    // the current request has written something
  bool groupOpen_ = false;  // a transaction is open that commitGroup() commits
  std::atomic<int> logPages_ = 0;
  std::atomic<bool> checkpointed_ = false;
  mutable std::optional<SqliteError> failure_;  // once set, all writes are refused
};
