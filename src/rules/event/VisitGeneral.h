#pragma once

#include "rules/Offer.h"
#include "rules/TimedEvent.h"
#include "rules/data/Record.h"

// Three generals, each of whom gives one material for a visit that costs diamonds.
struct General {
  static constexpr const char* table = "visit_general";

  int id = 0;
  AwardList award;
  int64_t price = 0;
  int limit = 0;  // visits a day

  static General read(const Record& r) {
    return {r.id(), r.awards("award"), r.integer<int64_t>("price"), r.integer("limit")};
  }
};

extern const TimedEvent visitGeneral;
extern const Shop generals;
