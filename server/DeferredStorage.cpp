#include "server/DeferredStorage.h"

#include <utility>

namespace {

constexpr size_t manyWrites = 100;  // worth waking another thread

}  // namespace

DeferredStorage::~DeferredStorage() {
  rollback();
  {
    const std::lock_guard lock(waitingMutex_);
    ending_ = true;
  }
  wake_.notify_one();
  writer_.join();
  try {
    catchUp();
  } catch (const StorageError&) {  // nobody was told of it
  }
}

// While the disk is busy with what came before, so that synchronize() finds little to do.
void DeferredStorage::keepWriting() {
  for (;;) {
    {
      std::unique_lock lock(waitingMutex_);
      wake_.wait(lock, [this] { return ending_ || waiting_.size() >= manyWrites; });
      if (ending_) return;
    }
    const Lock lock(mutex_);
    try {
      runWaiting();
    } catch (const StorageError&) {  // synchronize() will tell
      return;
    }
  }
}

// What comes after a write that failed may build on it, and is lost as well.
void DeferredStorage::run(const std::vector<Write>& writes) const {
  if (!failure_.empty()) throw StorageError(failure_);
  try {
    for (const Write& write : writes) write(*engine_);
  } catch (const std::exception& fault) {  // too late to refuse the request
    failure_ = fault.what();
    throw StorageError(failure_);
  }
}

// All of them at once, as none is undone.
void DeferredStorage::runWaiting() const {
  std::vector<Write> writes;
  {
    const std::lock_guard lock(waitingMutex_);
    writes.swap(waiting_);
  }
  run(writes);
  engine_->commit();
}

DeferredStorage::Lock DeferredStorage::catchUp() const {
  Lock lock(mutex_);
  if (writing_) return lock;
  runWaiting();
  if (!own_.empty()) {
    writing_ = Lock(mutex_);
    run(std::exchange(own_, {}));
  }
  return lock;
}

void DeferredStorage::read(const char* sql, std::initializer_list<Value> values,
                           const std::function<void(const Row&)>& each) const {
  const Lock lock = catchUp();
  engine_->read(sql, values, each);
}

void DeferredStorage::write(const char* sql, std::initializer_list<Value> values) {
  if (!writing_) writing_ = catchUp();
  engine_->write(sql, values);
}

int64_t DeferredStorage::add(const char* sql, std::initializer_list<Value> values) {
  if (!writing_) writing_ = catchUp();
  return engine_->add(sql, values);
}

void DeferredStorage::later(Write write) {
  if (writing_)
    write(*engine_);
  else
    own_.push_back(std::move(write));
}

void DeferredStorage::commit() {
  if (writing_) {
    engine_->commit();
    writing_ = {};
  }
  if (own_.empty()) return;
  const std::lock_guard lock(waitingMutex_);
  std::move(own_.begin(), own_.end(), std::back_inserter(waiting_));
  own_.clear();
  if (waiting_.size() >= manyWrites) wake_.notify_one();
}

void DeferredStorage::rollback() noexcept {
  own_.clear();
  if (!writing_) return;
  engine_->rollback();
  writing_ = {};
}

void DeferredStorage::synchronize() {
  {
    const Lock lock(mutex_);
    runWaiting();
    engine_->store();
  }
  engine_->synchronize();
}
