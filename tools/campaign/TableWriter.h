#pragma once

#include <filesystem>
#include <nlohmann/json.hpp>

// Rows by their key, in the order in which they were added.
class TableWriter {
 public:
  using Json = nlohmann::ordered_json;

  void add(int id, Json row) { rows_.emplace_back(id, std::move(row)); }
  void write(const std::filesystem::path& file) const;

 private:
  std::vector<std::pair<int, Json>> rows_;
};

// The main function of a program that writes tables from sources, with the help of those in `data`.
using WriteTables = void (*)(const std::filesystem::path& sources,
                             const std::filesystem::path& data,
                             const std::filesystem::path& folder);
int runWriter(int argc, char** argv, WriteTables write);
