#pragma once

#include <atomic>
#include <map>
#include <memory>
#include <mutex>
#include <set>
#include <string>

#include "server/storage/Storage.h"
#include "server/storage/WriteLog.h"
#include "server/storage/Writes.h"

// Spares the game and those who wait for an answer most of an engine's work. What requests put off
// goes to a log as it is, and is put in its place while the next ones are played, or once somebody
// asks for it.
//
// The engine's transactions always hold a request together with all that came before it: whatever a
// crash leaves of engine and log fits together, and so does a copy of the engine alone.
class DeferredStorage final : public Storage {
 public:
  // `file` is the engine's, beside which the log stands.
  DeferredStorage(std::unique_ptr<Storage> engine, const std::filesystem::path& file);
  ~DeferredStorage() override;

  // Puts in its place what a game that ended has left in its log.
  static void recover(Storage& engine, const std::filesystem::path& file);

  void read(const char* sql, Values values,
            const std::function<void(const Row&)>& each) const override;
  void write(const char* sql, Values values) override;
  int64_t add(const char* sql, Values values) override;
  void later(const char* sql, Values values, Repeated repeated) override;
  int64_t nextId(const char* table) override;
  int64_t changed() const override { return engine_->changed(); }
  bool writing() const override { return writing_ || !own_.empty(); }
  void commit() override;
  void rollback() noexcept override;
  void store() override {}  // by synchronize()
  void synchronize() override;
  void care() override;
  void backUp(const std::filesystem::path& copy) const override;

 private:
  using Lock = std::unique_lock<std::recursive_mutex>;
  void beginWriting() const;
  void prepareFor(const char* sql) const;
  void putInPlace() const;

  const std::unique_ptr<Storage> engine_;
  mutable std::recursive_mutex mutex_;  // whoever uses the engine has it
  mutable WriteLog log_;
  mutable std::atomic<bool> failed_ = false;
  std::atomic<bool> wroteAtOnce_ = false;  // since the last synchronize()

  // These belong to the thread that plays.
  mutable Writes own_;                // of this request
  std::set<const char*> statements_;  // that were ever put off, and their tables
  std::set<std::string> tables_;
  std::map<std::string, int64_t> nextIds_;  // by table
  mutable Lock writing_;                    // once this request has written at once
};
