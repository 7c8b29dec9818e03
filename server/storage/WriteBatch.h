#pragma once

#include <string>
#include <vector>

#include "server/storage/Storage.h"

// SQL statements with their values, serialized: what the write-ahead log consists of.
class WriteBatch {
 public:
  WriteBatch() = default;
  explicit WriteBatch(std::string bytes) : bytes_(std::move(bytes)) {}

  void add(const char* sql, Storage::Values values, Storage::Repeated repeated);
  void append(const WriteBatch& later) { bytes_ += later.bytes_; }
  void clear() { bytes_.clear(); }
  bool empty() const { return bytes_.empty(); }
  const std::string& bytes() const { return bytes_; }

  // Runs the statements in their order, without those that a later one overwrites
  // (Repeated::LastCounts). The caller commits.
  void apply(Storage& database) const;

 private:
  struct Write;
  std::vector<Write> parse() const;

  std::string bytes_;
};
