#include "rules/talk/HeadquartersMail.h"

#include <cstdio>
#include <stdexcept>

// The object is written as type, id and count: "11,32,1".
HeadquartersMail HeadquartersMail::read(const Record& r) {
  int kind = 0, object = 0;
  if (std::sscanf(r.text("arg").c_str(), "%d,%d", &kind, &object) != 2) {
    throw std::runtime_error("headquarters_mail " + std::string(r.key()) + " names no object");
  }
  return {r.id(), AwardType{kind}, object, r.text("sender"), r.text("content"), r.awards("award")};
}
