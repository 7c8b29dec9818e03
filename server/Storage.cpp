#include "server/Storage.h"

#include "server/DeferredStorage.h"
#include "server/SqliteStorage.h"

std::optional<int64_t> Storage::find(const char* sql, std::initializer_list<Value> values) const {
  std::optional<int64_t> found;
  read(sql, values, [&](const Row& row) {
    if (!found) found = row.integer(0);
  });
  return found;
}

std::unique_ptr<Storage> openStorage(const std::string& name, bool forMany) {
  auto engine = std::make_unique<SqliteStorage>(name, forMany);
  if (!forMany) return engine;
  return std::make_unique<DeferredStorage>(std::move(engine));
}
