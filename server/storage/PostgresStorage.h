#pragma once

#include <memory>

#include "server/storage/Storage.h"

struct pg_conn;
struct pg_result;

// A storage in a database of PostgreSQL, which several processes may share.
//
// Statements are sent on without waiting for their results, unless somebody asks for these; the
// commit does. A connection that is lost ends the game: another process may have taken over.
class PostgresStorage final : public Storage {
 public:
  explicit PostgresStorage(const std::string& address, bool forMany = false);
  ~PostgresStorage() override;
  PostgresStorage(const PostgresStorage&) = delete;

  void read(const char* sql, Values values,
            const std::function<void(const Row&)>& each) const override;
  void write(const char* sql, Values values) override;
  int64_t add(const char* sql, Values values) override;
  int64_t nextId(const char* table) override;
  int64_t changed() const override;
  bool writing() const override { return writing_; }
  // The database writes many commits to the disk at once, in synchronize().
  void commit() override;
  void rollback() noexcept override;
  void store() override {}
  void synchronize() override;

  bool isShared() const override { return true; }
  bool claim(int district, const std::string& address) override;
  std::map<int, std::string> addresses() const override;
  void lock(const char* table) override;
  void backUp(const std::filesystem::path& copy) const override;

 private:
  using Connection = std::unique_ptr<pg_conn, void (*)(pg_conn*)>;
  using Result = std::unique_ptr<pg_result, void (*)(pg_result*)>;

  Connection connect(const std::string& address) const;
  void createTables();
  void run(const std::string& sql) const;
  void begin();
  void send(const char* sql, Values values, const char* more = "") const;
  void command(const char* sql) const;
  Result finish() const;
  void needConnection(pg_conn* connection, bool sent) const;

  mutable Connection connection_;
  Connection synchronizer_;
  mutable std::map<const char*, std::string> statements_;  // the names of the prepared ones
  mutable std::map<const char*, std::string> fresh_;       // of those not known to be sound
  mutable int lastStatement_ = 0;
  mutable int64_t changed_ = 0;
  mutable bool waiting_ = false;  // for results
  bool writing_ = false;
};
