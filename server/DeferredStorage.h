#pragma once

#include <condition_variable>
#include <functional>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

#include "server/Storage.h"

// Spares the game the wait for an engine: what requests put off is written by other threads,
// and stored by synchronize(). Whatever can't be put off comes after it, as it would have without.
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
  void store() override {}  // by synchronize()
  void synchronize() override;
  void care() override { engine_->care(); }
  void backUp(const std::filesystem::path& copy) const override { engine_->backUp(copy); }

 private:
  using Lock = std::unique_lock<std::recursive_mutex>;
  Lock catchUp() const;
  void run(const std::vector<Write>& writes) const;
  void runWaiting() const;
  void keepWriting();

  const std::unique_ptr<Storage> engine_;
  mutable std::recursive_mutex mutex_;  // whoever uses the engine has it
  mutable std::string failure_;         // of a write, after which there are no more

  mutable std::mutex waitingMutex_;
  mutable std::vector<Write> waiting_;  // of all requests that are done
  std::condition_variable wake_;
  bool ending_ = false;

  // These belong to the thread that plays.
  mutable std::vector<Write> own_;  // of this request
  mutable Lock writing_;            // once this request has written at once

  std::thread writer_{[this] { keepWriting(); }};
};
