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

inline std::string districtName(const Tables& tables, int64_t number) {
  const auto* district = tables.of<DistrictRow>().find(static_cast<int>(number));
  return district ? district->name : "";
}
