#include "server/DeferredStorage.h"

#include <algorithm>
#include <regex>
#include <utility>

namespace {

// While what is stored is put in its place, answers wait. Each player's has a place of its own, so
// it costs less the more there is.
constexpr size_t muchStored = 4 * 1024 * 1024;
constexpr size_t muchAtOnce = 16 * 1024;  // when less comes together, there is time for it

std::string tableOf(const std::string& sql) {
  static const std::regex table("^(INSERT INTO|UPDATE|DELETE FROM) (\\w+)");
  std::smatch found;
  if (!std::regex_search(sql, found, table)) throw std::logic_error("can't be put off: " + sql);
  return found[2];
}

}  // namespace

DeferredStorage::~DeferredStorage() {
  rollback();
  try {
    storeDone();
    putInPlace(false);
  } catch (const StorageError&) {  // nobody was told of it, or it waits for the next start
  }
}

// Stores what requests have put off since the last time. What comes after a part that failed may
// build on it, and is lost as well.
void DeferredStorage::storeDone() const {
  if (std::exchange(failed_, true)) throw StorageError("an earlier write has failed");
  Writes done;
  {
    const std::lock_guard lock(doneMutex_);
    std::swap(done, done_);
  }
  if (!done.empty()) {
    engine_->write("INSERT INTO waiting (writes) VALUES (?)", {Bytes{done.bytes()}});
    engine_->commit();
    stored_.add(done);
  }
  failed_ = false;
}

// Within a request it is undone if that is refused.
void DeferredStorage::putInPlace(bool withinRequest) const {
  if (stored_.empty()) return;
  try {
    stored_.run(*engine_);
    engine_->write("DELETE FROM waiting", {});
  } catch (const std::exception& fault) {  // too late to refuse the requests
    if (!withinRequest) engine_->rollback();
    throw StorageError(fault.what());
  }
  if (withinRequest) {
    placed_ = true;
    return;
  }
  engine_->commit();
  stored_.clear();
}

void DeferredStorage::beginWriting() const {
  if (writing_) return;
  Lock lock(mutex_);
  storeDone();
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
  if (!writing_) storeDone();
  if (!placed_) putInPlace(bool(writing_));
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
  if (writing_) {
    engine_->commit();
    if (std::exchange(placed_, false)) stored_.clear();
  }
  if (!own_.empty()) {
    const std::lock_guard lock(doneMutex_);
    done_.add(own_);
    own_.clear();
  }
  writing_ = {};
}

void DeferredStorage::rollback() noexcept {
  own_.clear();
  placed_ = false;
  if (!writing_) return;
  engine_->rollback();
  writing_ = {};
}

void DeferredStorage::synchronize() {
  {
    const Lock lock(mutex_);
    storeDone();
    engine_->store();
  }
  engine_->synchronize();
}

void DeferredStorage::care() {
  {
    const Lock lock(mutex_);
    const size_t size = stored_.bytes().size();
    const bool hasTime = size < std::exchange(sizeBefore_, size) + muchAtOnce;
    if (hasTime || size > muchStored) {
      storeDone();
      putInPlace(false);
      engine_->store();
      sizeBefore_ = 0;
    }
  }
  engine_->care();
}
