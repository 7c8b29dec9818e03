#pragma once

#include <atomic>
#include <map>
#include <memory>
#include <mutex>
#include <set>
#include <string>

#include "server/storage/Storage.h"
#include "server/storage/WriteAheadLog.h"
#include "server/storage/WriteBatch.h"

// A write-ahead log in front of the database, for a server with many players: writeLater() only
// appends to the log, and another thread applies the log to the tables.
//
// - A request is durable once a flush() that began after its commit() has returned. Its direct
//   writes are then durable in the database, its deferred ones in the log.
// - Order is kept: before a request writes to the database directly, or reads a table that has
//   deferred writes, the log is applied. So the database always holds a prefix of all requests, and
//   a backup of it is consistent without the log.
// - After a crash, recover() applies what only the log holds.
//
// Requests belong to one thread. flush(), checkpoint() and backUp() may run on others meanwhile.
class LoggedStorage final : public Storage {
 public:
  // The log's files stand beside the database's.
  LoggedStorage(std::unique_ptr<Storage> database, const std::filesystem::path& file);
  ~LoggedStorage() override;

  // Applies the log of a server that didn't stop properly. Needed before the database is used.
  static void recover(Storage& database, const std::filesystem::path& file);

  void read(const char* sql, Values values,
            const std::function<void(const Row&)>& each) const override;
  void write(const char* sql, Values values) override;
  int64_t add(const char* sql, Values values) override;
  void writeLater(const char* sql, Values values, Repeated repeated) override;
  int64_t nextId(const char* table) override;
  int64_t changed() const override { return database_->changed(); }
  bool hasUncommitted() const override { return transaction_ || !deferred_.empty(); }
  void commit() override;
  void rollback() noexcept override;
  void commitGroup() override {}  // flush() does it, off the game's thread
  void flush() override;
  void checkpoint() override;
  void backUp(const std::filesystem::path& copy) const override;

 private:
  using Lock = std::unique_lock<std::recursive_mutex>;
  void beginTransaction() const;
  void applyBefore(const char* sql) const;
  void applyLog() const;
  void needSound() const;
  [[noreturn]] void fail(const std::exception& fault) const;

  const std::unique_ptr<Storage> database_;
  mutable std::recursive_mutex mutex_;  // for `database_`
  mutable WriteAheadLog log_;
  mutable std::mutex failing_;                 // for `failure_`
  mutable std::string failure_;                // the first, which later ones follow from
  std::atomic<bool> hasDirectWrites_ = false;  // committed since the last flush()

  // Only for the thread with the requests.
  mutable WriteBatch deferred_;       // by the current request
  std::set<const char*> statements_;  // all that were ever deferred...
  std::set<std::string> tables_;      // ...and the tables they write to
  std::map<std::string, int64_t> nextIds_;
  mutable Lock transaction_;  // held from a request's first direct write to its end
};
