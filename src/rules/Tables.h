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
    return *static_cast<const Table<Row>*>(get(typeid(Row), name, &load<Row>));
  }

 private:
  using Load = std::shared_ptr<void> (*)(const TableFile& file, std::string_view name);

  template <class Row>
  static std::shared_ptr<void> load(const TableFile& file, std::string_view name) {
    std::vector<Row> rows;
    file.eachRow([&](const Record& record) {
      rows.reserve(record.tableSize());
      rows.push_back(Row::read(record));
    });
    return std::make_shared<Table<Row>>(std::string(name), std::move(rows));
  }

  const void* get(std::type_index row, std::string_view name, Load load) const;

  std::vector<std::filesystem::path> folders_;
  mutable std::mutex mutex_;
  mutable std::map<std::type_index, std::map<std::string, std::shared_ptr<void>, std::less<>>>
      tables_;
};
