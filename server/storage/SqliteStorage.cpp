#include "server/storage/SqliteStorage.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>

#include "server/storage/Numbers.h"
#include "server/storage/StorageTables.h"

namespace {

constexpr int application = 0x46455252;
// Checking a larger file would delay the start; its backups are checked instead.
constexpr uintmax_t largestCheckedAtStart = 100 * 1024 * 1024;
constexpr int longLogPages = 32000;
// Somebody who deletes answered letters by hand may take a minute until they commit.
constexpr int patience = 60'000;  // ms

class SqliteRow final : public Storage::Row {
 public:
  explicit SqliteRow(sqlite3_stmt* statement) : statement_(statement) {}
  int64_t integer(int column) const override { return sqlite3_column_int64(statement_, column); }
  std::string text(int column) const override {
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement_, column));
    return text ? std::string(text, static_cast<size_t>(sqlite3_column_bytes(statement_, column)))
                : std::string();
  }

 private:
  sqlite3_stmt* statement_;
};

}  // namespace

SqliteStorage::SqliteStorage(const std::filesystem::path& file, bool forMany)
    : file_(file), forMany_(forMany) {
  std::error_code unknown;
  const auto status = std::filesystem::status(file, unknown);
  if (exists(status) && !is_regular_file(status)) {  // /dev/null would get a storage's permissions
    throw StorageError(file.string() + " is no file");
  }
  try {
    // Two processes on one file would overwrite each other's changes.
    if (forMany) lockFile();
    if (sqlite3_open(file.c_str(), &database_) != SQLITE_OK) fail("open");
    sqlite3_extended_result_codes(database_, 1);
    if (forMany) {
      sqlite3_busy_timeout(database_, patience);
    } else {
      run("PRAGMA locking_mode = EXCLUSIVE");
    }
    const auto found = find("PRAGMA user_version", {});
    const bool empty = !find("SELECT count(*) FROM sqlite_schema", {}).value_or(0);
    if (!empty && find("PRAGMA application_id", {}) != application) {
      throw StorageError(file.string() + " is no storage of this game");
    }
    if (found > storageEdition) throw NewerStorage(file.string());
    if (std::filesystem::file_size(file, unknown) <= largestCheckedAtStart) {
      read("PRAGMA quick_check(1)", {}, [&](const Row& row) {
        if (row.text(0) == "ok") return;
        throw SqliteError(file.string() + " is damaged: " + row.text(0), SQLITE_CORRUPT);
      });
    }
    run("PRAGMA journal_mode = WAL");
    run("PRAGMA synchronous = NORMAL");
    run("PRAGMA temp_store = MEMORY");                // for savepoints
    if (forMany) run("PRAGMA cache_size = -200000");  // KB
    run(forMany ? "PRAGMA wal_autocheckpoint = 0" : "PRAGMA wal_autocheckpoint = 4000");
    createTables();
    if (forMany) {
      const auto notePages = [](void* storage, sqlite3*, const char*, int pages) {
        static_cast<SqliteStorage*>(storage)->logPages_ = pages;
        return SQLITE_OK;
      };
      sqlite3_wal_hook(database_, notePages, this);
      log_ = open((file.string() + "-wal").c_str(), O_RDWR | O_CLOEXEC);
      if (log_ < 0) throw StorageError("can't open " + file.string() + "-wal");
    }
  } catch (...) {
    close();
    throw;
  }
}

SqliteStorage::~SqliteStorage() {
  rollback();
  if (groupOpen_) sqlite3_exec(database_, "COMMIT", nullptr, nullptr, nullptr);
  close();
}

// SQLite's own exclusive lock would also lock out the connections of SqliteMaintenance.
void SqliteStorage::lockFile() {
  lock_ = open(file_.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  if (lock_ < 0) {
    throw StorageError("can't write " + file_.string() + ": " + std::strerror(errno));
  }
  // SQLite gives the files beside it the same permissions.
  fchmod(lock_, 0600);
  if (flock(lock_, LOCK_EX | LOCK_NB) != 0) {
    throw StorageError("can't use " + file_.string() + ": another game has it open");
  }
}

void SqliteStorage::close() noexcept {
  for (const auto& [sql, statement] : statements_) sqlite3_finalize(statement);
  sqlite3_close(database_);
  if (log_ >= 0) ::close(log_);
  // Last: closing any descriptor of a file drops SQLite's locks on it.
  if (lock_ >= 0) ::close(lock_);
}

void SqliteStorage::createTables() {
  run("BEGIN");
  run(storageTables);
  // Up to which batch the write-ahead log has been applied.
  run("CREATE TABLE IF NOT EXISTS placed (id INTEGER PRIMARY KEY, batch INTEGER NOT NULL)");
  run(("PRAGMA application_id = " + std::to_string(application)).c_str());
  run(("PRAGMA user_version = " + std::to_string(storageEdition)).c_str());
  run("COMMIT");
}

void SqliteStorage::read(const char* sql, Values values,
                         const std::function<void(const Row&)>& each) const {
  sqlite3_stmt* statement = prepare(sql, values);
  const std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_reset)> reset(statement, sqlite3_reset);
  int result;
  while ((result = sqlite3_step(statement)) == SQLITE_ROW) each(SqliteRow(statement));
  if (result != SQLITE_DONE) fail("read");
}

void SqliteStorage::write(const char* sql, Values values) {
  if (failure_) throw *failure_;
  if (!groupOpen_) read("BEGIN IMMEDIATE", {}, [](auto&) {});
  groupOpen_ = true;
  if (!writing_ && forMany_) read("SAVEPOINT request", {}, [](auto&) {});
  writing_ = true;
  read(sql, values, [](auto&) {});
}

int64_t SqliteStorage::add(const char* sql, Values values) {
  write(sql, values);
  return sqlite3_last_insert_rowid(database_);
}

int64_t SqliteStorage::nextId(const char* table) {
  return find("SELECT seq FROM sqlite_sequence WHERE name = ?", {table}).value_or(0) + gapIn(table);
}

int64_t SqliteStorage::changed() const {
  return sqlite3_changes(database_);
}

void SqliteStorage::commit() {
  if (!writing_) return;
  if (forMany_) {
    read("RELEASE request", {}, [](auto&) {});
  } else {
    commitGroup();
  }
  writing_ = false;
}

void SqliteStorage::commitGroup() {
  if (!groupOpen_) return;
  read("COMMIT", {}, [](auto&) {});
  groupOpen_ = false;
  if (checkpointed_.exchange(false)) restartLog();
}

void SqliteStorage::flush() {
  if (fdatasync(log_) != 0) {
    throw StorageError("can't write " + file_.string() + "-wal: " + std::strerror(errno));
  }
}

void SqliteStorage::checkpoint() {
  if (logPages_ <= longLogPages) return;
  if (!maintenance_) maintenance_ = std::make_unique<SqliteMaintenance>(file_);
  maintenance_->checkpoint();
  checkpointed_ = true;
}

void SqliteStorage::backUp(const std::filesystem::path& copy) const {
  SqliteMaintenance(file_).backUp(copy);
}

// SqliteMaintenance has copied most of the log into the database. A checkpoint by the writer itself
// finishes the rest, after which SQLite overwrites the log from its start.
void SqliteStorage::restartLog() {
  const int result =
      sqlite3_wal_checkpoint_v2(database_, nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr);
  if (result != SQLITE_OK && (result & 0xff) != SQLITE_BUSY) fail("write");
}

void SqliteStorage::rollback() noexcept {
  if (!writing_) return;
  sqlite3_exec(database_, forMany_ ? "ROLLBACK TO request; RELEASE request" : "ROLLBACK", nullptr,
               nullptr, nullptr);
  writing_ = false;
  groupOpen_ = forMany_;
}

sqlite3_stmt* SqliteStorage::prepare(const char* sql, Values values) const {
  sqlite3_stmt*& statement = statements_[sql];
  if (!statement && sqlite3_prepare_v3(database_, sql, -1, SQLITE_PREPARE_PERSISTENT, &statement,
                                       nullptr) != SQLITE_OK) {
    fail("use");
  }
  int place = 0;
  for (const Value& value : values) {
    ++place;
    if (const auto* number = std::get_if<int64_t>(&value)) {
      sqlite3_bind_int64(statement, place, *number);
    } else if (const auto* text = std::get_if<std::string_view>(&value)) {
      sqlite3_bind_text(statement, place, text->data(), static_cast<int>(text->size()),
                        SQLITE_STATIC);
    } else if (const auto* bytes = std::get_if<Bytes>(&value)) {
      sqlite3_bind_blob(statement, place, bytes->bytes.data(),
                        static_cast<int>(bytes->bytes.size()), SQLITE_STATIC);
    } else {
      sqlite3_bind_null(statement, place);
    }
  }
  return statement;
}

void SqliteStorage::run(const char* sql) const {
  if (sqlite3_exec(database_, sql, nullptr, nullptr, nullptr) != SQLITE_OK) fail("use");
}

void SqliteStorage::fail(const char* doing) const {
  if (failure_) throw *failure_;  // which this one follows from
  const int code = sqlite3_errcode(database_) & 0xff;
  std::string why = sqlite3_errmsg(database_);
  if (code == SQLITE_ERROR || code == SQLITE_CONSTRAINT || code == SQLITE_MISUSE) {
    throw std::logic_error("a wrong statement: " + why);  // the database itself is fine
  }
  if (code == SQLITE_FULL) why = "the disk is full", doing = "write";
  if (code == SQLITE_CORRUPT) why = "it is damaged (" + why + ')';
  if (code == SQLITE_READONLY) why = "this user may not write to the file or its folder";
  if (code == SQLITE_BUSY) why = "another program has it open";
  failure_.emplace(std::string("can't ") + doing + ' ' + file_.string() + ": " + why, code);
  throw *failure_;
}
