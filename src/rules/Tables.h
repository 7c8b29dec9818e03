#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <typeindex>
#include <utility>
#include <vector>

#include "rules/Table.h"
#include "rules/TableFile.h"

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
    const std::lock_guard lock(mutex_);
    auto& tables = tables_[typeid(Row)];
    auto table = tables.find(name);
    if (table == tables.end()) {
      table = tables.emplace(name, std::make_shared<Table<Row>>(load<Row>(name))).first;
    }
    return *static_cast<const Table<Row>*>(table->second.get());
  }

 private:
  template <class Row>
  Table<Row> load(std::string_view name) const {
    std::vector<Row> rows;
    TableFile(folders_, name).eachRow([&](const Record& record) {
      rows.reserve(record.tableSize());
      rows.push_back(Row::read(record));
    });
    return {std::string(name), std::move(rows)};
  }

  std::vector<std::filesystem::path> folders_;
  mutable std::mutex mutex_;
  mutable std::map<std::type_index, std::map<std::string, std::shared_ptr<void>, std::less<>>>
      tables_;
};
