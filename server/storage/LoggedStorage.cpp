#include "server/storage/LoggedStorage.h"

#include <algorithm>
#include <random>
#include <regex>
#include <utility>

#include "server/storage/Numbers.h"
#include "server/upgrade/EarlierVersions.h"

namespace {

std::string tableOf(const std::string& sql) {
  static const std::regex table("^(INSERT INTO|UPDATE|DELETE FROM) (\\w+)");
  std::smatch found;
  if (!std::regex_search(sql, found, table)) throw std::logic_error("can't be deferred: " + sql);
  return found[2];
}

int64_t lastApplied(const Storage& database) {
  return database.find("SELECT batch FROM placed", {}).value_or(0);
}

// Writes and the number of their last record are committed together: recovery goes by it.
void apply(Storage& database, const WriteBatch& writes, int64_t lastRecord) {
  writes.apply(database);
  database.write(
      "INSERT INTO placed VALUES (0, ?) ON CONFLICT (id) DO UPDATE SET batch = excluded.batch",
      {lastRecord});
  database.commit();
}

// Each log numbers its records from a random start. Otherwise leftovers of an earlier log, also of
// a deleted database of the same name, could pass for its own.
int64_t beginLog(Storage& database) {
  std::random_device device;
  const int64_t start = int64_t{device()} << 31;
  apply(database, {}, start);
  database.commitGroup();
  database.flush();  // the recovered log is about to be overwritten
  return start;
}

}  // namespace

void LoggedStorage::recover(Storage& database, const std::filesystem::path& file) {
  WriteBatch all;
  int64_t last = 0;
  for (const auto& [number, writes] : WriteAheadLog::recordsAfter(lastApplied(database), file)) {
    all.append(writes);
    last = number;
  }
  if (last) apply(database, all, last);
  applyWaitingTable(database);
  database.commitGroup();
}

LoggedStorage::LoggedStorage(std::unique_ptr<Storage> database, const std::filesystem::path& file)
    : database_(std::move(database)), log_(file, beginLog(*database_)) {}

LoggedStorage::~LoggedStorage() {
  rollback();
  try {
    applyLog();
    database_->commitGroup();
  } catch (const std::exception&) {  // what was flushed is recovered at the next start
  }
}

// After a failure, later writes may build on those that were lost.
void LoggedStorage::needSound() const {
  const std::lock_guard lock(failing_);
  if (!failure_.empty()) throw StorageError(failure_);
}

void LoggedStorage::fail(const std::exception& fault) const {
  const std::lock_guard lock(failing_);
  if (failure_.empty()) failure_ = fault.what();
  throw StorageError(failure_);
}

// Only outside a transaction, since it commits.
void LoggedStorage::applyLog() const {
  needSound();
  const WriteAheadLog::Unapplied unapplied = log_.takeUnapplied();
  if (unapplied.writes.empty()) return;
  try {
    apply(*database_, unapplied.writes, unapplied.lastRecord);
  } catch (const std::exception& fault) {  // the requests were committed: nobody can refuse them
    database_->rollback();
    fail(fault);
  }
}

void LoggedStorage::beginTransaction() const {
  if (transaction_) return;
  Lock lock(mutex_);
  applyLog();
  transaction_ = std::move(lock);
}

// A statement must see all deferred writes to the tables that it names, the request's own included.
void LoggedStorage::applyBefore(const char* sql) const {
  const std::string_view text = sql;
  if (std::none_of(tables_.begin(), tables_.end(),
                   [&](auto& table) { return text.find(table) != text.npos; })) {
    return;
  }
  if (!deferred_.empty()) beginTransaction();
  if (!transaction_) applyLog();
  std::exchange(deferred_, {}).apply(*database_);
}

void LoggedStorage::read(const char* sql, Values values,
                         const std::function<void(const Row&)>& each) const {
  const Lock lock(mutex_);
  applyBefore(sql);
  database_->read(sql, values, each);
}

void LoggedStorage::write(const char* sql, Values values) {
  beginTransaction();
  applyBefore(sql);
  database_->write(sql, values);
}

int64_t LoggedStorage::add(const char* sql, Values values) {
  beginTransaction();
  applyBefore(sql);
  return database_->add(sql, values);
}

void LoggedStorage::writeLater(const char* sql, Values values, Repeated repeated) {
  if (statements_.insert(sql).second) tables_.insert(tableOf(sql));
  deferred_.add(sql, values, repeated);
}

int64_t LoggedStorage::nextId(const char* table) {
  auto next = nextIds_.find(table);
  if (next == nextIds_.end()) {
    const Lock lock(mutex_);
    next = nextIds_.emplace(table, database_->nextId(table)).first;
  }
  return std::exchange(next->second, next->second + gapIn(table));
}

// With direct writes, the deferred ones join their transaction: a request is never torn apart.
void LoggedStorage::commit() {
  if (!transaction_) {
    if (deferred_.empty()) return;
    log_.append(deferred_);
    return deferred_.clear();
  }
  std::exchange(deferred_, {}).apply(*database_);
  database_->commit();
  hasDirectWrites_ = true;
  transaction_ = {};
}

void LoggedStorage::rollback() noexcept {
  deferred_.clear();
  if (!transaction_) return;
  database_->rollback();
  transaction_ = {};
}

void LoggedStorage::flush() {
  // The database first: records taken from the log now may build on direct writes before them.
  const auto unflushed = log_.takeUnflushed();
  needSound();
  try {
    if (hasDirectWrites_.exchange(false)) {
      {
        const Lock lock(mutex_);
        database_->commitGroup();
      }
      database_->flush();
    }
    log_.flush(unflushed);
  } catch (const std::exception& fault) {
    fail(fault);
  }
}

// Ends with one of the log's files free to be overwritten.
void LoggedStorage::checkpoint() {
  {
    const Lock lock(mutex_);
    log_.switchFile();
    applyLog();
    database_->commitGroup();
  }
  database_->flush();
  database_->checkpoint();
}

void LoggedStorage::backUp(const std::filesystem::path& copy) const {
  {
    const Lock lock(mutex_);
    applyLog();
    database_->commitGroup();
  }
  database_->backUp(copy);
}
