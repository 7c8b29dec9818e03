#pragma once

#include <string>

#include "rules/AwardEntry.h"
#include "rules/data/Record.h"

// A mail that congratulates on the first tank or piece of equipment of a kind, a row of
// `headquarters_mail`.
struct HeadquartersMail {
  static constexpr const char* table = "headquarters_mail";

  int id;
  AwardType kind;  // what has to be gained
  int object;
  std::string sender, content;
  AwardList award;

  static HeadquartersMail read(const Record& r);
};
