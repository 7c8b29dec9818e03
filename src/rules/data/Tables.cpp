#include "rules/data/Tables.h"

#include <fstream>
#include <iterator>
#include <numeric>

#include "rules/Registration.h"

extern const uint64_t rulesDigest;  // made by digest.cmake

namespace {

void mix(uint64_t& digest, std::string_view text) {
  for (const unsigned char letter : text) digest = (digest ^ letter) * 0x100000001b3;
}

}  // namespace

std::vector<size_t> sorted(size_t count, const std::function<bool(size_t, size_t)>& less) {
  std::vector<size_t> order(count);
  std::iota(order.begin(), order.end(), size_t{0});
  std::stable_sort(order.begin(), order.end(), less);
  return order;
}

const void* Tables::get(Read read, std::string_view name) const {
  const std::lock_guard lock(mutex_);
  auto& tables = tables_[read];
  auto table = tables.find(name);
  if (table == tables.end()) {
    table = tables.emplace(name, read(TableFile(*this, folders_, name), name)).first;
  }
  return table->second.get();
}

std::vector<const Tables::Used*>& Tables::allUsed() {
  static std::vector<const Used*> all;
  return all;
}

std::map<std::string_view, Tables::Read>& Tables::allShared() {
  static std::map<std::string_view, Read> all;
  return all;
}

Tables::Used::Used(Read read, std::string_view table, std::string_view otherTables)
    : read(read), table(table), otherTables(otherTables), number(allUsed().size()) {
  insertSorted(allUsed(), this, &Used::table);
}

int64_t Tables::edition() const {
  if (const int64_t known = edition_) return known;
  std::map<std::string, std::filesystem::path> files;
  for (const auto& folder : folders_) {  // the newest first
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
      if (file.path().extension() != ".json") continue;
      files.emplace(file.path().lexically_relative(folder).string(), file.path());
    }
  }
  // Only one side reads these: a new district or announcement locks no client out.
  for (const char* name : {"announcement.json", "district.json"}) files.erase(name);
  uint64_t digest = rulesDigest;
  for (const auto& [name, path] : files) {
    std::ifstream file(path, std::ios::binary);
    const std::string content{std::istreambuf_iterator<char>(file), {}};
    mix(digest, name);
    mix(digest, content);
  }
  return edition_ = static_cast<int64_t>(digest >> 1 | 1);  // messages hold signed numbers
}

void Tables::loadAll() const {
  std::vector<std::string> names;
  for (const auto& folder : folders_) {
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
      if (file.path().extension() != ".json") continue;
      names.push_back(file.path().lexically_relative(folder).replace_extension().string());
    }
  }
  for (const Used* used : allUsed()) {
    get(used->read, used->table);
    for (const std::string& name : names) {
      if (used->otherTables.empty() || name.find(used->otherTables) == std::string::npos) continue;
      get(used->read, name);
    }
  }
  for (const auto& [name, read] : allShared()) get(read, name);
}
