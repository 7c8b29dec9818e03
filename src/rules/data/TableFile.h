#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "rules/data/Record.h"

// The file of one table, looked for in several folders.
class TableFile {
 public:
  TableFile(const std::vector<std::filesystem::path>& folders, std::string_view table);

  const std::filesystem::path& path() const { return path_; }
  void eachRow(const std::function<void(const Record&)>& read) const;

 private:
  std::string table_;
  std::filesystem::path path_;
};
