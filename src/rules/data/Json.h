#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>

// A text that isn't JSON, or a value of another kind than the reader needs.
struct JsonError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// A parsed message, read-only. A part of it keeps the whole alive.
class Json {
 public:
  Json() = default;
  static Json parse(std::string_view text);

  bool exists() const { return node_ != nullptr; }  // false for a field that isn't there
  bool isNull() const;
  bool isObject() const;
  bool isList() const;

  bool truth() const;
  int64_t integer() const;
  const std::string& text() const;

  // The field of this name; null when there is none.
  Json operator[](std::string_view field) const;
  // Reads each field of an object by name, or each element of a list.
  void each(const std::function<void(const std::string& field, const Json& value)>& read) const;
  size_t size() const;

  // Gives a copy of this value with a merge patch (RFC 7396) put in.
  Json merged(const Json& patch) const;
  std::string dump() const;

 private:
  explicit Json(std::shared_ptr<const void> node) : node_(std::move(node)) {}

  std::shared_ptr<const void> node_;
};

// Reads an object's fields as texts, which is much quicker than to parse it.
void eachField(std::string_view object,
               const std::function<void(std::string_view field, std::string_view json)>& read);

// Appends a text as a JSON string, quotes included.
void appendQuoted(std::string& out, std::string_view text);
