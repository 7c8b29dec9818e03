#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "rules/Table.h"

// All shipped data. A table is read when it is first asked for, from any thread, and kept.
// Its row type names it, so a new table needs nothing but that type:
//
//   struct Goods {
//     static constexpr const char* table = "market";
//     GoodsId id;
//     std::string name;
//     AwardList award;
//     static Goods read(const Record& record) {
//       return {.id = record.id<GoodsId>(), .name = record.text("name"), .award =
//       record.awards("award")};
//     }
//   };
//   const Goods& goods = tables.of<Goods>().at(GoodsId{12});
class Tables {
 public:
  explicit Tables(std::vector<std::filesystem::path> folders) : folders_(std::move(folders)) {}

  template <class Row>
  const Table<Row>& of() const {
    return of<Row>(Row::table);
  }

  // One of several tables with the same kind of rows.
  template <class Row>
  const Table<Row>& of(std::string_view name) const {
    return *static_cast<const Table<Row>*>(get(Table<Row>::read, name));
  }

 private:
  using Read = std::shared_ptr<void> (*)(const TableFile& file, std::string_view name);
  const void* get(Read read, std::string_view name) const;

  std::vector<std::filesystem::path> folders_;
  mutable std::mutex mutex_;
  // By how its rows are read, which tells their type.
  mutable std::unordered_map<Read, std::map<std::string, std::shared_ptr<void>, std::less<>>>
      tables_;
};
