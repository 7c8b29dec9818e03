#pragma once

#include <string>

#include "rules/data/Tables.h"

struct DistrictRow {
  static constexpr const char* table = "district";
  int id = 0;
  std::string name;
  std::string status;
  static DistrictRow read(const Record& record) {
    return {.id = record.id(), .name = record.text("name"), .status = record.text("status")};
  }
};
