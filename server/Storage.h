#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <initializer_list>
#include <map>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>

struct sqlite3;
struct sqlite3_stmt;

// The storage can't be read or written. The game must stop: nothing more would be kept.
struct StorageError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// The database in which everything lasting stands. What a request writes is kept together by
// commit(), or not at all after rollback(). It outlives the process from then on, and a power cut
// once the file log() was synchronized.
//
// Where many are served, requests share the work: what they committed outlives the process from the
// next store() on. Only then may anybody be told of it.
class Storage {
 public:
  explicit Storage(const std::filesystem::path& file, bool forMany = false);
  ~Storage();
  Storage(const Storage&) = delete;

  struct Bytes {
    std::string_view bytes;
  };
  using Value = std::variant<std::nullptr_t, int64_t, std::string_view, Bytes>;

  class Row {
   public:
    int64_t integer(int column) const;
    std::string text(int column) const;

   private:
    friend class Storage;
    explicit Row(sqlite3_stmt* statement) : statement_(statement) {}
    sqlite3_stmt* statement_;
  };

  // `sql` must be a literal with a `?` for each value: it is prepared once and kept.
  void read(const char* sql, std::initializer_list<Value> values,
            const std::function<void(const Row&)>& each) const;
  // The number in the first column of the first row.
  std::optional<int64_t> find(const char* sql, std::initializer_list<Value> values) const;
  // Gives the id of the row that was last put in.
  int64_t write(const char* sql, std::initializer_list<Value> values);

  // How many rows the last write put in, changed or removed.
  int64_t changed() const;

  bool writing() const { return writing_; }
  const std::filesystem::path& file() const { return file_; }
  std::filesystem::path log() const { return file_.string() + "-wal"; }
  void commit();
  void rollback() noexcept;
  void store();

  // The log has grown long, and should be moved into the database: what takes time of it by
  // StorageCare, on another thread, then the rest here, so that the log begins anew.
  bool logIsLong() const { return logPages_ > 4000; }
  void emptyLog();

 private:
  sqlite3_stmt* prepare(const char* sql, std::initializer_list<Value> values) const;
  void lock();
  void close() noexcept;
  void run(const char* sql) const;
  [[noreturn]] void fail(const char* doing) const;
  void createTables();

  const std::filesystem::path file_;
  const bool forMany_;
  int lock_ = -1;
  sqlite3* database_ = nullptr;
  mutable std::map<const char*, sqlite3_stmt*> statements_;
  bool writing_ = false;  // within a request
  bool storing_ = false;  // there is something for store()
  int logPages_ = 0;
  mutable std::string failure_;  // after which nothing is written any more
};
