/*
 * Reads bands of places from tables with differing columns and finds the award for a place.
 */
#include "rules/Ranking.h"

#include <limits>

RankBandAward RankBandAward::read(const Record& r) {
  RankBandAward band{.id = r.id()};
  const auto find = [&](const char* name, const char* other) {
    const auto place = r.findInteger<int64_t>(name);
    // Without either column the id is the place, so row 3 pays place 3 alone.
    return place ? *place : r.integer<int64_t>(other, band.id);  // or one row for each place
  };
  band.first = find("min_rank", "front_rank");
  band.last = find("max_rank", "post_rank");
  // -1 marks a band without an end.
  if (band.last == -1) band.last = std::numeric_limits<int64_t>::max();
  band.award = r.awards("award");
  return band;
}

AwardList awardOfPlace(const Tables& tables, std::string_view table, int64_t place) {
  // Where bands overlap, the first row wins.
  for (const auto& band : tables.of<RankBandAward>(table)) {
    if (place >= band.first && place <= band.last) return band.award;
  }
  return {};
}
