#pragma once

#include <atomic>
#include <filesystem>
#include <initializer_list>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "rules/data/Table.h"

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
  using Read = std::shared_ptr<void> (*)(const TableFile& file, std::string_view name);

  // Each row type that the program uses has one before main() begins.
  struct Used {
    Used(Read read, std::string_view table, std::string_view otherTables);
    Read read;
    std::string_view table, otherTables;
    size_t number;
  };
  static std::vector<const Used*>& allUsed();
  static std::map<std::string_view, Read>& allShared();
  template <class Row>
  static std::string_view otherTablesOf() {
    if constexpr (requires { Row::otherTables; }) return Row::otherTables;
    return {};
  }
  template <class Row>
  static inline const Used used{Table<Row>::read, Row::table, otherTablesOf<Row>()};

 public:
  explicit Tables(std::vector<std::filesystem::path> folders) : folders_(std::move(folders)) {}

  template <class Row>
  const Table<Row>& of() const {
    const size_t number = used<Row>.number;
    if (number >= known_.size()) return of<Row>(Row::table);
    const void* table = known_[number].load(std::memory_order_acquire);
    if (!table) known_[number].store(table = &of<Row>(Row::table), std::memory_order_release);
    return *static_cast<const Table<Row>*>(table);
  }

  // Reads one of several tables with the same kind of rows.
  template <class Row>
  const Table<Row>& of(std::string_view name) const {
    return *static_cast<const Table<Row>*>(get(Table<Row>::read, name));
  }

  // Reads all tables that the program uses, so that nobody waits for one later, or finds it broken.
  // A type with several tables tells what their names have in common, Row::otherTables, or names
  // them by a Shared before main() begins.
  void loadAll() const;

  template <class Row>
  struct Shared {
    Shared(std::initializer_list<std::string_view> names) {
      for (const auto name : names) allShared().emplace(name, Table<Row>::read);
    }
  };

  // A number that changes with any table and any rule. The same fight has the same end, and the
  // same thing its price, only where this is the same.
  int64_t edition() const;

 private:
  const void* get(Read read, std::string_view name) const;

  std::vector<std::filesystem::path> folders_;
  mutable std::atomic<int64_t> edition_ = 0;  // 0 until it is asked for
  // By the number of the row type. Rules ask for tables all the time: that takes no lock.
  mutable std::vector<std::atomic<const void*>> known_{allUsed().size()};
  mutable std::recursive_mutex mutex_;  // texts name values of other tables (TextValues.h)
  // By how its rows are read, which tells their type.
  mutable std::unordered_map<Read, std::map<std::string, std::shared_ptr<void>, std::less<>>>
      tables_;
};
