#pragma once

#include <deque>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "server/storage/Storage.h"

struct pg_conn;
struct pg_result;

// A PostgreSQL database, which several processes may share.
//
// Writes are pipelined: only reads, changed() and commit() wait for results. A lost connection ends
// the process, since another one may have claimed its districts.
class PostgresStorage final : public Storage {
 public:
  explicit PostgresStorage(const std::string& address, bool forMany = false);
  ~PostgresStorage() override;
  PostgresStorage(const PostgresStorage&) = delete;

  void read(const char* sql, Values values,
            const std::function<void(const Row&)>& each) const override;
  void readEach(const char* sql, const std::vector<int64_t>& numbers,
                const std::function<void(const Row&)>& each) const override;
  void write(const char* sql, Values values) override;
  int64_t add(const char* sql, Values values) override;
  int64_t nextId(const char* table) override;
  int64_t changed() const override;
  bool hasUncommitted() const override { return writing_; }
  // Asynchronous commits: flush() makes them durable.
  void commit() override;
  void rollback() noexcept override;
  void commitGroup() override {}
  void flush() override;

  void checkConnection() const override;
  bool isShared() const override { return true; }
  bool claim(int district, const std::string& address) override;
  std::map<int, std::string> addresses() const override;
  int64_t time() const override;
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
  Result finish(std::vector<Result>* earlier = nullptr) const;
  void needConnection(pg_conn* connection, bool sent) const;

  mutable Connection connection_;
  Connection flusher_;
  mutable std::map<const char*, std::string> statements_;   // names of prepared statements, by SQL
  mutable std::map<const char*, std::string> unconfirmed_;  // prepared, but without a result yet
  mutable int lastStatement_ = 0;
  mutable int64_t changed_ = 0;
  mutable bool hasPending_ = false;  // statements were sent whose results haven't been read
  bool writing_ = false;
  std::map<std::string, std::deque<int64_t>> nextIds_;  // reserved, to save round trips
};
