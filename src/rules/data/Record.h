#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "rules/AwardEntry.h"

// Shipped data that can't be read, or that lacks a row which must exist.
struct DataError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

template <class T>
concept WholeNumber = std::integral<T> || std::is_enum_v<T>;

// One row of a table while it is being read; a row type takes from it what it needs.
// "", {} and a missing field all mean none. A value of another kind than asked for throws.
// Reading the fields in the order of the file is quickest.
class Record {
 public:
  struct Point {
    double x, y;
  };

  std::string_view key() const;
  size_t tableSize() const;  // in rows

  // The key as a number: the row's id.
  template <WholeNumber T = int>
  T id() const {
    return narrow<T>("its key", keyNumber());
  }

  template <WholeNumber T = int>
  std::optional<T> findInteger(std::string_view field) const {
    int64_t value = 0;
    return wholeNumber(field, value) ? std::optional(narrow<T>(field, value)) : std::nullopt;
  }
  template <WholeNumber T = int>
  T integer(std::string_view field, T none = T{}) const {
    int64_t value = 0;
    return wholeNumber(field, value) ? narrow<T>(field, value) : none;
  }

  std::optional<double> findReal(std::string_view field) const;
  double real(std::string_view field, double none = 0) const {
    return findReal(field).value_or(none);
  }

  std::string text(std::string_view field) const;  // with its values, see TextValues.h
  AwardList awards(std::string_view field) const;
  std::vector<Point> points(std::string_view field) const;

 private:
  friend class TableFile;
  struct Source;
  explicit Record(Source& source) : source_(source) {}

  bool wholeNumber(std::string_view field, int64_t& number) const;  // false for none
  int64_t keyNumber() const;
  template <class Read>
  void eachPart(std::string_view field, Read read) const;
  [[noreturn]] void fail(std::string_view field, std::string_view why) const;

  template <class T>
  T narrow(std::string_view field, int64_t value) const {
    if constexpr (std::is_enum_v<T>) {
      return T{narrow<std::underlying_type_t<T>>(field, value)};
    } else if constexpr (std::same_as<T, bool>) {
      if (value != 0 && value != 1) fail(field, "is neither 0 nor 1");
      return value == 1;
    } else {
      if (!std::in_range<T>(value)) fail(field, "is too large");
      return static_cast<T>(value);
    }
  }

  Source& source_;
};
