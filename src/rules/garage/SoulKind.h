#pragma once

#include <string>

#include "rules/Attributes.h"
#include "rules/QualityType.h"
#include "rules/data/Record.h"
#include "rules/data/Table.h"

// A war soul, a row of `soul`.
struct SoulKind {
  static constexpr const char* table = "soul";

  int id;
  std::string name;
  QualityType quality;
  AttributeType type;
  int64_t amount;

  static SoulKind read(const Record& r) {
    return {r.id(), r.text("name"), r.integer<QualityType>("quality"),
            r.integer<AttributeType>("type"), r.integer<int64_t>("param")};
  }
};
extern template class Table<SoulKind>;
