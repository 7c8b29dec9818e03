/*
 * Keeps each table under its reader and name, and sorts by giving out indices, where equal
 * elements stay in their first order.
 */
#include "rules/Tables.h"

#include <numeric>

std::vector<size_t> sorted(size_t count, const std::function<bool(size_t, size_t)>& less) {
  std::vector<size_t> order(count);
  std::iota(order.begin(), order.end(), size_t{0});
  std::stable_sort(order.begin(), order.end(), less);
  return order;
}

const void* Tables::get(Read read, std::string_view name) const {
  // Held while the table is read too, so a reader must not ask the same Tables for another one:
  // this mutex can't be locked twice by one thread.
  const std::lock_guard lock(mutex_);
  auto& tables = tables_[read];
  auto table = tables.find(name);
  if (table == tables.end()) {
    table = tables.emplace(name, read(TableFile(folders_, name), name)).first;
  }
  return table->second.get();
}
