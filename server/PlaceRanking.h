#pragma once

#include "server/Ranking.h"

// Places that players take from each other, as in an arena. It never ends.
//
//   const PlaceRanking ladder{"arena", strangerAt};
//   ladder.take(request, request.playerId(), 12);
class PlaceRanking final : public RankedList {
 public:
  // The row shown for a vacant place.
  using Stranger = RankRow (*)(const Tables& tables, int64_t place);
  explicit PlaceRanking(const char* name, Stranger stranger = nullptr);

  void enter(Request& request, PlayerId who, int64_t from) const;  // the first free one from here
  void take(Request& request, PlayerId who, int64_t place) const;  // its holder gets the old one
  std::optional<PlayerId> holderOf(Request& request, int64_t place) const;
  std::optional<int64_t> placeOf(Request& request, PlayerId who) const;

  std::vector<RankRow> rows(Request& request, int64_t from, int64_t count) const override;
  std::optional<RankRow> own(Request& request) const override;

 private:
  void put(Request& request, PlayerId who, int64_t place) const;
  void remove(Request& request, PlayerId who) const;

  const char* name_;
  Stranger stranger_;
};
