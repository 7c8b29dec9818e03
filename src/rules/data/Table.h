#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "rules/data/TableFile.h"

// The numbers from 0 to below `count`, sorted; equals keep their order. No template: every file
// that uses a table would compile the sorting anew.
std::vector<size_t> sorted(size_t count, const std::function<bool(size_t, size_t)>& less);

// The rows of one table, read-only. A row type has an `id`, the key of its row (a number type
// or std::string), and may name the member that holds its place when the rows are shown:
//   static constexpr auto order = &Goods::sort;
//
// Every file that uses a table compiles its reading. For tables that many files use that is done
// once instead: `extern template` beside the row type, `template` in a source file.
template <class Row>
class Table {
 public:
  using Key = decltype(Row::id);

  Table(std::string name, std::vector<Row> rows);
  static std::shared_ptr<void> read(const TableFile& file, std::string_view name);

  const Row* find(const Key& id) const {
    if constexpr (requires { Row::order; }) {
      const auto place = std::lower_bound(
          byId_.begin(), byId_.end(), id,
          [this](size_t row, const Key& wanted) { return rows_[row].id < wanted; });
      return place != byId_.end() && rows_[*place].id == id ? &rows_[*place] : nullptr;
    } else {
      const auto row =
          std::lower_bound(rows_.begin(), rows_.end(), id,
                           [](const Row& a, const Key& wanted) { return a.id < wanted; });
      return row != rows_.end() && row->id == id ? &*row : nullptr;
    }
  }

  const Row& at(const Key& id) const {
    if (const Row* row = find(id)) return *row;
    throw DataError(name_ + " has no row " + text(id));
  }

  // They come in the order in which they are shown, else by key.
  const std::vector<Row>& rows() const { return rows_; }
  auto begin() const { return rows_.begin(); }
  auto end() const { return rows_.end(); }
  size_t size() const { return rows_.size(); }

 private:
  static std::string text(const Key& id) {
    if constexpr (std::is_enum_v<Key>) {
      return std::to_string(static_cast<std::underlying_type_t<Key>>(id));
    } else if constexpr (std::is_arithmetic_v<Key>) {
      return std::to_string(id);
    } else {
      return id;
    }
  }

  // Gives the former place of each row.
  template <class Less>
  std::vector<size_t> sort(Less less);
  void sortForShow();

  std::string name_;
  std::vector<Row> rows_;
  std::vector<size_t> byId_;  // only when the rows lie in another order
};

template <class Row>
Table<Row>::Table(std::string name, std::vector<Row> rows)
    : name_(std::move(name)), rows_(std::move(rows)) {
  const auto byId = [](const Row& a, const Row& b) { return a.id < b.id; };
  if (!std::is_sorted(rows_.begin(), rows_.end(), byId)) sort(byId);
  const auto twice =
      std::adjacent_find(rows_.begin(), rows_.end(), [](auto& a, auto& b) { return a.id == b.id; });
  if (twice != rows_.end()) throw DataError(name_ + " holds " + text(twice->id) + " twice");
  sortForShow();
}

template <class Row>
std::shared_ptr<void> Table<Row>::read(const TableFile& file, std::string_view name) {
  std::vector<Row> rows;
  file.eachRow([&](const Record& record) {
    rows.reserve(record.tableSize());
    rows.push_back(Row::read(record));
  });
  return std::make_shared<Table>(std::string(name), std::move(rows));
}

template <class Row>
template <class Less>
std::vector<size_t> Table<Row>::sort(Less less) {
  const auto order =
      sorted(rows_.size(), [&](size_t a, size_t b) { return less(rows_[a], rows_[b]); });
  std::vector<Row> rows;
  rows.reserve(rows_.size());
  for (const size_t row : order) rows.push_back(std::move(rows_[row]));
  rows_ = std::move(rows);
  return order;
}

template <class Row>
void Table<Row>::sortForShow() {
  if constexpr (requires { Row::order; }) {
    const auto idOrder = sort([](const Row& a, const Row& b) {
      const auto& left = a.*Row::order;
      const auto& right = b.*Row::order;
      // Rows without a place come last.
      if constexpr (requires { left.has_value(); }) {
        if (!left || !right) return left && !right;
      }
      return left < right;
    });
    byId_.resize(rows_.size());
    for (size_t row = 0; row < rows_.size(); ++row) byId_[idOrder[row]] = row;
  }
}
