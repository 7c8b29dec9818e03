#pragma once

#include <cstdint>
#include <ctime>
#include <filesystem>
#include <functional>
#include <initializer_list>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

// The database can't be read or written. The server must stop: nothing more would be kept.
struct StorageError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// A newer edition of the game has written there (`storageEdition`): this one is to be updated.
struct NewerStorage : StorageError {
  explicit NewerStorage(const std::string& storage)
      : StorageError("a newer edition of the game has written to " + storage +
                     ": update this one") {}
};

// The database. Each request is a transaction: its writes are kept together by commit(), or undone
// by rollback().
//
// When a request becomes durable depends on how the storage was opened:
// - for one player: at commit(), though a power failure may take the last seconds.
// - for many (`forMany`), requests share the cost of the disk (group commit): once commitGroup(),
//   then flush() have returned. Until then no client may get an answer, or news, that relies on it.
//
// SQL is written so that SQLite and PostgreSQL both understand it.
class Storage {
 public:
  virtual ~Storage() = default;

  struct Bytes {
    std::string_view bytes;
  };
  using Value = std::variant<std::nullptr_t, int64_t, std::string_view, Bytes>;
  struct Values : std::span<const Value> {
    Values(std::initializer_list<Value> values) : span(values.begin(), values.size()) {}
    Values(const std::vector<Value>& values) : span(values) {}
  };

  class Row {
   public:
    virtual int64_t integer(int column) const = 0;
    virtual std::string text(int column) const = 0;

   protected:
    ~Row() = default;
  };

  // `sql` must be a string literal with a `?` for each value, or `?1`, `?2`...: prepared statements
  // are cached by its address.
  virtual void read(const char* sql, Values values,
                    const std::function<void(const Row&)>& each) const = 0;
  // Runs the statement for each of these numbers, up to some hundreds, in one round trip.
  virtual void readEach(const char* sql, const std::vector<int64_t>& numbers,
                        const std::function<void(const Row&)>& each) const {
    for (const int64_t number : numbers) read(sql, {number}, each);
  }
  // The integer in the first column of the first row, if there is one.
  std::optional<int64_t> find(const char* sql, Values values) const;
  virtual void write(const char* sql, Values values) = 0;
  // Inserts a row and returns the id that the table gave it.
  virtual int64_t add(const char* sql, Values values) = 0;

  // A write that may be applied to its table after the request has committed; it is as durable as
  // the request, and later statements see it. It must not be able to fail. LastCounts: an earlier
  // one with the same SQL and first value may be skipped.
  enum class Repeated : char { EachCounts, LastCounts };
  virtual void writeLater(const char* sql, Values values, Repeated = Repeated::EachCounts) {
    write(sql, values);
  }

  // An id for a row that writeLater() inserts. A table uses either this or add() for all its rows.
  virtual int64_t nextId(const char* table) = 0;

  // How many rows the last write inserted, updated or deleted.
  virtual int64_t changed() const = 0;

  virtual bool hasUncommitted() const = 0;
  virtual void commit() = 0;
  virtual void rollback() noexcept = 0;

  // Commits what all requests have written since the last time, as one transaction.
  virtual void commitGroup() = 0;
  // Returns when that has reached the disk. May run on another thread beside further requests; the
  // next commitGroup() must wait for it.
  virtual void flush() = 0;
  // Moves what the logs hold into the database file, so that they don't grow without end. May run
  // on a thread of its own at any time.
  virtual void checkpoint() {}

  // Throws StorageError if the connection to the database is lost. Cheap enough for each second.
  virtual void checkConnection() const {}

  // Several processes may share a database, each with districts of its own. A process claims each
  // district before it reads anything of it, and holds it until the process ends. Returns false if
  // another one holds it. `address` is where players reach this process.
  virtual bool isShared() const { return false; }
  virtual bool claim(int, const std::string&) { return true; }
  // The address of the process that holds each claimed district.
  virtual std::map<int, std::string> addresses() const { return {}; }
  // The clock of the machine that has the database: those who share it agree about the time.
  virtual int64_t time() const { return std::time(nullptr); }
  // Until the request ends, no other process writes to this table: the ids that add() returns are
  // consecutive.
  virtual void lock(const char*) {}

  // Writes a consistent copy of the whole database. Any thread may call it at any time.
  virtual void backUp(const std::filesystem::path& copy) const = 0;
};

// `name` is a file for SQLite, or a URL postgresql://... For `forMany` see Storage.
bool isPostgres(const std::string& name);
std::unique_ptr<Storage> openStorage(const std::string& name, bool forMany = false);
