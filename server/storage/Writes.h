#pragma once

#include <string>
#include <vector>

#include "server/storage/Storage.h"

// Statements that are to be run later, in a form that can be stored.
class Writes {
 public:
  Writes() = default;
  explicit Writes(std::string stored) : bytes_(std::move(stored)) {}

  void add(const char* sql, Storage::Values values, Storage::Repeated repeated);
  void add(const Writes& others) { bytes_ += others.bytes_; }
  void clear() { bytes_.clear(); }
  bool empty() const { return bytes_.empty(); }
  const std::string& bytes() const { return bytes_; }

  // Leaves out those that later ones do away with.
  void run(Storage& storage) const;

 private:
  struct Write;
  std::vector<Write> read() const;

  std::string bytes_;
};
