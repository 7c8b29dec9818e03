#pragma once

#include "rules/data/Tables.h"

// The game's own tables, which lie beside the test program.
inline const std::vector<std::filesystem::path>& shippedFolders() {
  static const auto folder = std::filesystem::canonical("/proc/self/exe").parent_path();
  static const std::vector<std::filesystem::path> folders{folder / "res/data", folder / "data"};
  return folders;
}

inline const Tables& shippedTables() {
  static const Tables tables(shippedFolders());
  return tables;
}
