#pragma once

#include <atomic>
#include <map>

#include "server/storage/Storage.h"
#include "server/storage/StorageCare.h"

struct sqlite3;
struct sqlite3_stmt;

// A storage in a single file, for one process.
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
  bool writing() const override { return writing_; }
  void commit() override;
  void rollback() noexcept override;
  void store() override;
  void synchronize() override;
  // Moves what a long log holds into the database itself.
  void care() override;
  void backUp(const std::filesystem::path& copy) const override;

 private:
  sqlite3_stmt* prepare(const char* sql, Values values) const;
  void lockFile();
  void close() noexcept;
  void run(const char* sql) const;
  [[noreturn]] void fail(const char* doing) const;
  void createTables();
  void emptyLog();

  const std::filesystem::path file_;
  const bool forMany_;
  int lock_ = -1, log_ = -1;
  sqlite3* database_ = nullptr;
  mutable std::map<const char*, sqlite3_stmt*> statements_;
  std::unique_ptr<StorageCare> care_;
  bool writing_ = false;  // within a request
  bool storing_ = false;  // there is something for store()
  std::atomic<int> logPages_ = 0;
  std::atomic<bool> logWasShortened_ = false;
  mutable std::string failure_;  // after which nothing is written any more
};
