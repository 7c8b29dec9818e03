#include "server/storage/Storage.h"

#include "server/storage/LoggedStorage.h"
#include "server/storage/PostgresStorage.h"
#include "server/storage/SqliteStorage.h"

std::optional<int64_t> Storage::find(const char* sql, Values values) const {
  std::optional<int64_t> found;
  read(sql, values, [&](const Row& row) {
    if (!found) found = row.integer(0);
  });
  return found;
}

bool isPostgres(const std::string& name) {
  return name.starts_with("postgresql://") || name.starts_with("postgres://");
}

std::unique_ptr<Storage> openStorage(const std::string& name, bool forMany) {
  if (isPostgres(name)) return std::make_unique<PostgresStorage>(name, forMany);
  auto engine = std::make_unique<SqliteStorage>(name, forMany);
  LoggedStorage::recover(*engine, name);
  if (!forMany) return engine;
  return std::make_unique<LoggedStorage>(std::move(engine), name);
}
