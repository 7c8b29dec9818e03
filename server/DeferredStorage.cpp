#include "server/DeferredStorage.h"

#include <utility>

DeferredStorage::~DeferredStorage() {
  rollback();
  try {
    catchUp();
  } catch (const StorageError&) {  // nobody was told of it
  }
}

// What comes after a write that failed may build on it, and is lost as well.
void DeferredStorage::run(std::vector<Write>& writes) const {
  if (std::exchange(failed_, true)) throw StorageError("an earlier write has failed");
  try {
    for (const Write& write : writes) {
      if (write)
        write(*engine_);
      else
        engine_->commit();
    }
  } catch (const std::logic_error& fault) {  // too late to refuse the request
    throw StorageError(fault.what());
  }
  failed_ = false;
  writes.clear();
}

DeferredStorage::Lock DeferredStorage::catchUp() const {
  Lock lock(mutex_);
  if (writing_) return lock;
  run(stored_);
  run(committed_);
  if (!own_.empty()) {
    writing_ = Lock(mutex_);
    run(own_);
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
  std::move(own_.begin(), own_.end(), std::back_inserter(committed_));
  committed_.emplace_back();
  own_.clear();
}

void DeferredStorage::rollback() noexcept {
  own_.clear();
  if (!writing_) return;
  engine_->rollback();
  writing_ = {};
}

void DeferredStorage::store() {
  const Lock lock(mutex_);
  std::move(committed_.begin(), committed_.end(), std::back_inserter(stored_));
  committed_.clear();
}

void DeferredStorage::synchronize() {
  {
    const Lock lock(mutex_);
    run(stored_);
    engine_->store();
  }
  engine_->synchronize();
}
