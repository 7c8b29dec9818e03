/*
 * Reads a row of the chapter table into a plain value; the chapters form a chain through `next`,
 * which ends at 0.
 */
#pragma once

#include <string>

#include "rules/Ids.h"
#include "rules/data/Tables.h"

struct Chapter {
  static constexpr const char* table = "chapter";

  ChapterId id{};
  ChapterId next{};  // 0 after the last one
  std::string name;
  AwardList award;  // for clearing all its scenes

  static Chapter read(const Record& record) {
    return {.id = record.id<ChapterId>(),
            .next = record.integer<ChapterId>("next_chapter_id"),
            .name = record.text("name"),
            .award = record.awards("award")};
  }
};
extern template class Table<Chapter>;
