#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "rules/data/Record.h"

class Tables;

// The file of one table, looked for in several folders.
class TableFile {
 public:
  TableFile(const Tables& tables, const std::vector<std::filesystem::path>& folders,
            std::string_view table);

  const std::filesystem::path& path() const { return path_; }
  void eachRow(const std::function<void(const Record&)>& read) const;

 private:
  const Tables& tables_;
  std::string table_;
  std::filesystem::path path_;
};
