#pragma once

#include <string>

#include "rules/data/Record.h"

// A spot that can carry a red dot: its key is the row's key in `red_dot_position`.
struct RedDotType {
  static constexpr const char* table = "red_dot_position";

  std::string id;
  Record::Point place;  // of the badge's centre, from the node's bottom left corner

  static RedDotType read(const Record& r) { return {std::string(r.key()), r.points("pos").at(0)}; }
};
