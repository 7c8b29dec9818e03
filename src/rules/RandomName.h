#pragma once

#include <string>

#include "rules/Random.h"
#include "rules/data/Record.h"
#include "rules/data/Table.h"

// One row of `rand_name`: an entry of each of four lists, or none. The first lists hold nicknames
// and names in Latin letters, the second ones given names.
struct RandomName {
  static constexpr const char* table = "rand_name";
  int id = 0;
  std::string boy1, boy2, girl1, girl2;
  static RandomName read(const Record& record) {
    return {record.id(), record.text("boy1"), record.text("boy2"), record.text("girl1"),
            record.text("girl2")};
  }
};

// Which of the commanders' portraits show women.
constexpr bool isWoman(int head) {
  return head % 2 == 0;
}

// A name for a new commander: a nickname before a given name ("急先锋安东尼"), or a Latin one
// alone.
std::string drawName(const Table<RandomName>& names, bool woman, Random& random);
