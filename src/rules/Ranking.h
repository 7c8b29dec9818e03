#pragma once

#include <string>

#include "rules/AwardEntry.h"
#include "rules/Player.h"
#include "rules/data/Tables.h"

// One line of a ranking, as the request "ranking.list" tells it.
struct RankRow {
  int64_t place = 0;
  PlayerId player{};  // nobody for a competitor who can't be met
  std::string name;
  int head = 0;
  int level = 0;
  int64_t score = 0;
  void fields(auto& f) {
    f("place", place), f("player", player), f("name", name), f("head", head), f("level", level);
    f("score", score);
  }
};

// What a band of places gets: a row of any table that pays by place, whatever it calls its columns.
struct RankBandAward {
  int id = 0;
  int64_t first = 0, last = 0;
  AwardList award;
  static RankBandAward read(const Record& record);
};

// Nothing beyond the last band.
AwardList awardOfPlace(const Tables& tables, std::string_view table, int64_t place);
