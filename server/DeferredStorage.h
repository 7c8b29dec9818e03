#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <vector>

#include "server/Storage.h"

// Spares the game the wait for an engine: what requests put off is written by synchronize(), on
// another thread. Whatever can't be put off comes after it, as it would have without.
class DeferredStorage final : public Storage {
 public:
  explicit DeferredStorage(std::unique_ptr<Storage> engine) : engine_(std::move(engine)) {}
  ~DeferredStorage() override;

  void read(const char* sql, std::initializer_list<Value> values,
            const std::function<void(const Row&)>& each) const override;
  void write(const char* sql, std::initializer_list<Value> values) override;
  int64_t add(const char* sql, std::initializer_list<Value> values) override;
  void later(Write write) override;
  int64_t changed() const override { return engine_->changed(); }
  bool writing() const override { return writing_ || !own_.empty(); }
  void commit() override;
  void rollback() noexcept override;
  void store() override;
  void synchronize() override;
  void care() override { engine_->care(); }
  void backUp(const std::filesystem::path& copy) const override { engine_->backUp(copy); }

 private:
  using Lock = std::unique_lock<std::recursive_mutex>;
  Lock catchUp() const;
  void run(std::vector<Write>& writes) const;

  const std::unique_ptr<Storage> engine_;
  mutable std::recursive_mutex mutex_;  // whoever uses the engine has it
  // Waits for synchronize(). An empty one ends each request.
  mutable std::vector<Write> stored_;
  mutable bool failed_ = false;

  // The rest belongs to the thread that plays.
  mutable std::vector<Write> committed_;  // by earlier requests
  mutable std::vector<Write> own_;        // of this request
  mutable Lock writing_;                  // once this request has written at once
};
