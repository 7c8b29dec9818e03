#pragma once

#include <map>
#include <memory>
#include <mutex>
#include <set>
#include <string>

#include "server/Storage.h"
#include "server/Writes.h"

// Spares the game and the disk most of an engine's work. What requests put off is stored as it is,
// many requests in one row of the table `waiting`, and put in its place when there is enough of it
// or somebody asks for it. After a crash the engine does that when it opens.
class DeferredStorage final : public Storage {
 public:
  explicit DeferredStorage(std::unique_ptr<Storage> engine) : engine_(std::move(engine)) {}
  ~DeferredStorage() override;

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
  void backUp(const std::filesystem::path& copy) const override { engine_->backUp(copy); }

 private:
  using Lock = std::unique_lock<std::recursive_mutex>;
  void beginWriting() const;
  void prepareFor(const char* sql) const;
  void storeDone() const;
  void putInPlace(bool withinRequest) const;

  const std::unique_ptr<Storage> engine_;
  mutable std::recursive_mutex mutex_;  // whoever uses the engine has it
  mutable Writes stored_;               // what the table holds
  size_t sizeBefore_ = 0;               // of it, when there was last time to take care
  mutable bool failed_ = false;

  mutable std::mutex doneMutex_;
  mutable Writes done_;  // by requests that aren't stored yet

  // These belong to the thread that plays.
  mutable Writes own_;                // of this request
  std::set<const char*> statements_;  // that were ever put off, and their tables
  std::set<std::string> tables_;
  std::map<std::string, int64_t> nextIds_;  // by table
  mutable Lock writing_;                    // once this request has written at once
  mutable bool placed_ = false;             // what was stored, by this request
};
