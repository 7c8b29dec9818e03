#pragma once

#include <string>

#include "rules/AwardEntry.h"
#include "rules/Player.h"
#include "rules/data/Tables.h"

// One line of a ranking, as the request "ranking.list" tells it.
struct RankRow {
  int64_t place = 0;
  PlayerId player{};  // 0 for an invented competitor
  std::string name;
  int head = 0;
  int level = 0;
  int64_t score = 0;
  int64_t contender = 0;   // tells two of one name apart; below 0 for a made-up competitor
  std::string district{};  // its name, in a ranking of all districts
  void fields(auto& f) {
    f("place", place), f("player", player), f("name", name), f("head", head), f("level", level);
    f("score", score), f("contender", contender), f("district", district);
  }
};

// The award of a band of places: a row of any table that pays by place. Their columns have several
// names.
struct RankBandAward {
  int id = 0;
  int64_t first = 0, last = 0;
  AwardList award;
  static RankBandAward read(const Record& record);
};

// Empty beyond the last band.
AwardList awardOfPlace(const Tables& tables, std::string_view table, int64_t place);
