#include "server/storage/DeferredStorage.h"

#include <algorithm>
#include <random>
#include <regex>
#include <utility>

#include "server/upgrade/EarlierVersions.h"

namespace {

std::string tableOf(const std::string& sql) {
  static const std::regex table("^(INSERT INTO|UPDATE|DELETE FROM) (\\w+)");
  std::smatch found;
  if (!std::regex_search(sql, found, table)) throw std::logic_error("can't be put off: " + sql);
  return found[2];
}

int64_t lastPlaced(const Storage& engine) {
  return engine.find("SELECT batch FROM placed", {}).value_or(0);
}

void place(Storage& engine, const Writes& writes, int64_t batch) {
  writes.run(engine);
  engine.write(
      "INSERT INTO placed VALUES (0, ?) ON CONFLICT (id) DO UPDATE SET batch = excluded.batch",
      {batch});
  engine.commit();
}

// Each log counts from a number of its own. What an earlier one has left never passes for its
// batches, nor for those of a new storage that has taken the place of a deleted one.
int64_t beginLog(Storage& engine) {
  std::random_device device;
  const int64_t number = int64_t{device()} << 31;
  place(engine, {}, number);
  engine.store();
  engine.synchronize();  // what it says is in place is written over
  return number;
}

}  // namespace

void DeferredStorage::recover(Storage& engine, const std::filesystem::path& file) {
  Writes all;
  int64_t last = 0;
  for (const auto& [number, writes] : WriteLog::left(file, lastPlaced(engine))) {
    all.add(writes);
    last = number;
  }
  if (last) place(engine, all, last);
  applyWaitingTable(engine);
  engine.store();
}

DeferredStorage::DeferredStorage(std::unique_ptr<Storage> engine, const std::filesystem::path& file)
    : engine_(std::move(engine)), log_(file, beginLog(*engine_)) {}

DeferredStorage::~DeferredStorage() {
  rollback();
  try {
    putInPlace();
    engine_->store();
  } catch (const StorageError&) {  // nobody was told of it, or it waits for the next start
  }
}

// Nobody may be within a request that has written at once.
void DeferredStorage::putInPlace() const {
  // What comes after a part that failed may build on it, and is lost as well.
  if (failed_) throw StorageError("an earlier write has failed");
  const WriteLog::Late late = log_.take();
  if (late.writes.empty()) return;
  try {
    place(*engine_, late.writes, late.last);
  } catch (const std::exception& fault) {  // too late to refuse the requests
    failed_ = true;
    engine_->rollback();
    throw StorageError(fault.what());
  }
}

void DeferredStorage::beginWriting() const {
  if (writing_) return;
  Lock lock(mutex_);
  putInPlace();
  writing_ = std::move(lock);
}

// A statement finds in its place what was put off before.
void DeferredStorage::prepareFor(const char* sql) const {
  const std::string_view text = sql;
  if (std::none_of(tables_.begin(), tables_.end(),
                   [&](auto& table) { return text.find(table) != text.npos; })) {
    return;
  }
  if (!own_.empty()) beginWriting();
  if (!writing_) putInPlace();
  std::exchange(own_, {}).run(*engine_);
}

void DeferredStorage::read(const char* sql, Values values,
                           const std::function<void(const Row&)>& each) const {
  const Lock lock(mutex_);
  prepareFor(sql);
  engine_->read(sql, values, each);
}

void DeferredStorage::write(const char* sql, Values values) {
  beginWriting();
  prepareFor(sql);
  engine_->write(sql, values);
}

int64_t DeferredStorage::add(const char* sql, Values values) {
  beginWriting();
  prepareFor(sql);
  return engine_->add(sql, values);
}

void DeferredStorage::later(const char* sql, Values values, Repeated repeated) {
  if (statements_.insert(sql).second) tables_.insert(tableOf(sql));
  own_.add(sql, values, repeated);
}

int64_t DeferredStorage::nextId(const char* table) {
  auto next = nextIds_.find(table);
  if (next == nextIds_.end()) {
    const Lock lock(mutex_);
    next = nextIds_.emplace(table, engine_->nextId(table)).first;
  }
  return next->second++;
}

// Both parts of what a request has written are stored together.
void DeferredStorage::commit() {
  if (!writing_) {
    if (!own_.empty()) log_.add(std::exchange(own_, {}));
    return;
  }
  std::exchange(own_, {}).run(*engine_);
  engine_->commit();
  wroteAtOnce_ = true;
  writing_ = {};
}

void DeferredStorage::rollback() noexcept {
  own_.clear();
  if (!writing_) return;
  engine_->rollback();
  writing_ = {};
}

void DeferredStorage::synchronize() {
  // What was put off may build on what was written at once before it.
  const auto unsaved = log_.unsaved();
  if (failed_) throw StorageError("an earlier write has failed");
  try {
    if (wroteAtOnce_.exchange(false)) {
      {
        const Lock lock(mutex_);
        engine_->store();
      }
      engine_->synchronize();
    }
    log_.save(unsaved);
  } catch (...) {
    failed_ = true;
    throw;
  }
}

void DeferredStorage::care() {
  {
    const Lock lock(mutex_);
    log_.turn();
    putInPlace();
    engine_->store();
  }
  engine_->synchronize();
  engine_->care();
}

void DeferredStorage::backUp(const std::filesystem::path& copy) const {
  {
    const Lock lock(mutex_);
    putInPlace();
    engine_->store();
  }
  engine_->backUp(copy);
}
