#pragma once

#include "rules/AwardEntry.h"
#include "rules/Tables.h"

// The pub's draw event: two pools, awards for many draws, and for the first places.

struct PubEntity {
  static constexpr const char* table = "pub";
  int id = 0;
  int pool = 0;  // 1 or 2
  int weight = 0;
  AwardList award;
  static PubEntity read(const Record& r) {
    return {r.id(), r.integer("type"), r.integer("weight"), r.awards("award")};
  }
};

struct PubAchieveEntity {
  static constexpr const char* table = "pub_achieve";
  int id = 0;  // the draws that earn it
  AwardList award;
  static PubAchieveEntity read(const Record& r) { return {r.id(), r.awards("award")}; }
};

struct PubRank {
  static constexpr const char* table = "pub_rank";
  int id = 0;  // the place
  AwardList award;
  static PubRank read(const Record& r) { return {r.id(), r.awards("award")}; }
};
