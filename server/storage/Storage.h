#pragma once

#include <cstdint>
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

// The storage can't be read or written. The game must stop: nothing more would be kept.
struct StorageError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// The database in which everything lasting stands. What a request writes is kept together by
// commit(), or not at all after rollback(). It outlives the process from then on.
//
// Where many are served, requests share the work: what they committed outlives the process from the
// next store() on, and a power cut after the synchronize() that follows. Only then may anybody be
// told of it.
//
// Statements are written so that every engine takes them.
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

  // `sql` must be a literal with a `?` for each value, or `?1`, `?2`...: it is prepared once and
  // kept.
  virtual void read(const char* sql, Values values,
                    const std::function<void(const Row&)>& each) const = 0;
  // The number in the first column of the first row.
  std::optional<int64_t> find(const char* sql, Values values) const;
  virtual void write(const char* sql, Values values) = 0;
  // Puts a row into a table that numbers them, and gives its id.
  virtual int64_t add(const char* sql, Values values) = 0;

  // A write that can't fail and that the request doesn't go by: it need not be in place when the
  // request is stored. Of repeated ones with the same first value it may be that only the last
  // counts.
  enum class Repeated : char { EachCounts, LastCounts };
  virtual void later(const char* sql, Values values, Repeated = Repeated::EachCounts) {
    write(sql, values);
  }

  // The id of a row that is put off. All of the table's rows get theirs from here.
  virtual int64_t nextId(const char* table) = 0;

  // How many rows the last write put in, changed or removed.
  virtual int64_t changed() const = 0;

  virtual bool writing() const = 0;
  virtual void commit() = 0;
  virtual void rollback() noexcept = 0;
  virtual void store() = 0;

  // May take its time on another thread, while the game goes on; but the next store() must wait for
  // it.
  virtual void synchronize() = 0;
  // What nobody waits for, on a thread of its own.
  virtual void care() {}

  // Several processes may share a storage, each with districts of its own, which it claims before
  // it reads anything of theirs. They are free again as soon as it ends. Gives false if another
  // process has this one. `address` is where players reach it.
  virtual bool isShared() const { return false; }
  virtual bool claim(int, const std::string&) { return true; }
  // Where each district is played that somebody has claimed.
  virtual std::map<int, std::string> addresses() const { return {}; }
  // Until the request ends, ids that add() gives for this table follow one after the other.
  virtual void lock(const char*) {}

  // Writes a whole copy, as everything stood at one moment. Any thread may do it at any time.
  virtual void backUp(const std::filesystem::path& copy) const = 0;
};

// A file's name, or postgresql://... for a database of PostgreSQL. `forMany` where requests share
// the work.
bool isPostgres(const std::string& name);
std::unique_ptr<Storage> openStorage(const std::string& name, bool forMany = false);
