#include "server/PlaceRanking.h"

#include <map>

#include "server/Outline.h"

// In the table `standing` the place is the score, and the only run is 0.

PlaceRanking::PlaceRanking(const char* name, Stranger stranger)
    : RankedList(name), name_(name), stranger_(stranger) {}

void PlaceRanking::put(Request& request, PlayerId who, int64_t place) const {
  remove(request, who);
  const int64_t district = request.districtNumber();
  request.storage().write(
      "INSERT INTO standing (ranking, pool, run, owner, district, score) VALUES (?, ?, 0, ?, ?, ?)",
      {name_, district, int64_t(who), district, place});
}

void PlaceRanking::remove(Request& request, PlayerId who) const {
  request.storage().write(
      "DELETE FROM standing WHERE ranking = ? AND pool = ? AND run = 0 AND owner = ?",
      {name_, int64_t{request.districtNumber()}, int64_t(who)});
}

void PlaceRanking::enter(Request& request, PlayerId who, int64_t from) const {
  const int64_t district = request.districtNumber();
  // One statement, whose result nobody waits for: 200 computer commanders enter together.
  request.storage().write(
      "INSERT INTO standing (ranking, pool, run, owner, district, score) SELECT ?1, ?2, 0, ?3, ?4, "
      "CASE WHEN EXISTS "
      "(SELECT 1 FROM standing WHERE ranking = ?1 AND pool = ?2 AND run = 0 AND score = ?5) "
      "THEN 1 + (SELECT max(score) FROM standing WHERE ranking = ?1 AND pool = ?2 AND run = 0) "
      "ELSE ?5 END WHERE true ON CONFLICT DO NOTHING",
      {name_, district, int64_t(who), district, from});
}

void PlaceRanking::take(Request& request, PlayerId who, int64_t place) const {
  const auto holder = holderOf(request, place);
  const auto old = placeOf(request, who);
  if (holder == who) return;
  put(request, who, place);
  if (!holder) return;
  if (old)
    put(request, *holder, *old);
  else
    remove(request, *holder);
}

std::optional<PlayerId> PlaceRanking::holderOf(Request& request, int64_t place) const {
  const auto holder = request.storage().find(
      "SELECT owner FROM standing WHERE ranking = ? AND pool = ? AND run = 0 AND score = ?",
      {name_, int64_t{request.districtNumber()}, place});
  return holder ? std::optional(PlayerId{*holder}) : std::nullopt;
}

std::optional<int64_t> PlaceRanking::placeOf(Request& request, PlayerId who) const {
  return request.storage().find(
      "SELECT score FROM standing WHERE ranking = ? AND pool = ? AND run = 0 AND owner = ?",
      {name_, int64_t{request.districtNumber()}, int64_t(who)});
}

std::vector<RankRow> PlaceRanking::rows(Request& request, int64_t from, int64_t count) const {
  std::map<int64_t, PlayerId> holders;
  std::vector<PlayerId> ids;
  request.storage().read(
      "SELECT owner, score FROM standing WHERE ranking = ? AND pool = ? AND run = 0 "
      "AND score >= ? AND score < ?",
      {name_, int64_t{request.districtNumber()}, from, from + count}, [&](auto& row) {
        ids.push_back(PlayerId{row.integer(0)});
        holders[row.integer(1)] = ids.back();
      });
  std::map<PlayerId, Outline> players;
  for (Outline& player : outlinesOf(request, ids)) players[player.id] = std::move(player);
  std::vector<RankRow> rows;
  for (int64_t place = from; place < from + count; ++place) {
    RankRow row;
    if (const auto holder = holders.find(place); holder != holders.end()) {
      const Outline& player = players.at(holder->second);
      row = {.player = player.id, .name = player.name, .head = player.head, .level = player.level};
      row.contender = int64_t(player.id);
    } else if (stranger_) {
      row = stranger_(request.tables(), place);
    } else {
      continue;
    }
    row.place = row.score = place;
    rows.push_back(std::move(row));
  }
  return rows;
}

std::optional<RankRow> PlaceRanking::own(Request& request) const {
  const auto place = placeOf(request, request.playerId());
  if (!place) return std::nullopt;
  const auto& commander = request.player().get<Commander>();
  return RankRow{*place, commander.id, commander.name, commander.head, commander.level, *place};
}
