#pragma once

#include "rules/Tables.h"

// The game's own tables, which lie beside the test program.
inline const Tables& shippedTables() {
  static const auto folder = std::filesystem::canonical("/proc/self/exe").parent_path();
  static const Tables tables({folder / "res/data", folder / "data"});
  return tables;
}
